#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/scene/component.h"
#include "fixed/fp.h"

namespace zarn {

class BLLInstructionComp;
class BLLTrigger;
class BLLVarTable;
enum class BLLTriggerStatus : int32_t;

// The script of a stage or of a room: its triggers, and the lists of lines that they start.
class BLLContainer : public Component {
 public:
  static inline Ptr<BLLContainer> Cur;  // whose script runs at the moment

  // Makes a container the current one, and the one before it again at the end.
  class HIDDEN Running {
   public:
    explicit Running(Ptr<BLLContainer> container) : before(std::exchange(Cur, container)) {}
    ~Running() { Cur = before; }
    Running(const Running&) = delete;
    Running& operator=(const Running&) = delete;

   private:
    const Ptr<BLLContainer> before;
  };

  UNSAVED List<Ptr<BLLTrigger>> TriggerList;
  UNSAVED List<Ptr<BLLInstructionComp>> InstruCompList;
  UNSAVED Ref<BLLVarTable> GlobalVars;
  UNSAVED Ref<zarn::StageMapModel> StageMapModel;

  // Takes the triggers and lists of a stage. Those that it knows keep their state, unless it is another stage or `force`.
  void InitFresh(Ptr<zarn::StageMapModel> stageMapModel, bool force);
  void ForceRefresh();
  void DoUpdate(Fp time);
  void DisableAll();

  // Looking something up first takes out what is gone, and finds what is new.
  void EnsureListValid();
  Ptr<BLLTrigger> FindTrigger(const std::string& trName);
  Ptr<BLLTrigger> FindTriggerByUniqueId(int32_t uid);
  void EnableTrigger(const std::string& trName);
  void DisableTrigger(const std::string& trName);
  void TriggerChangeStatus(const std::string& trName, BLLTriggerStatus status);
  void TriggerSetRepeat(const std::string& trName, bool enable, Fp interval);
  Ptr<BLLInstructionComp> FindInstructionCompByName(const std::string& trName);
  Ptr<BLLInstructionComp> FindInstructionCompByUniqueId(int32_t uid);
  HIDDEN static void ChangeStatus(BLLTrigger& trigger, BLLTriggerStatus status);  // its list stops first

  // Of parts that come and go while the battle runs
  void DynamicRegisterInstructionComp(Ptr<BLLInstructionComp> list);
  void DynamicUnRegisterInstructionComp(Ptr<BLLInstructionComp> list);
  void DynamicRegisterTrigger(Ptr<BLLTrigger> trigger);
  void DynamicUnRegisterTrigger(Ptr<BLLTrigger> trigger);

 private:
  void InitComponents(Ptr<zarn::StageMapModel> stageMapModel);
  void UpdateComponents();
};

}  // namespace zarn
