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

// The script of a stage or of a room: its triggers, and the lists of lines that they start.
class BLLContainer : public Component {
 public:
  static inline Ptr<BLLContainer> Cur;  // whose script runs at the moment

  UNSAVED List<Ptr<BLLTrigger>> TriggerList;
  UNSAVED List<Ptr<BLLInstructionComp>> InstruCompList;
  UNSAVED Ref<BLLVarTable> GlobalVars;
  UNSAVED Ref<zarn::StageMapModel> StageMapModel;

  void InitFresh(Ptr<zarn::StageMapModel> stageMapModel, bool force);
  void ForceRefresh();
  void DoUpdate(Fp time);
  void DisableAll();
  void EnsureListValid();
  Ptr<BLLTrigger> FindTrigger(const std::string& name);
  Ptr<BLLTrigger> FindTriggerByUniqueId(int32_t uid);
  void EnableTrigger(const std::string& name);
  void DisableTrigger(const std::string& name);
  void TriggerSetRepeat(const std::string& name, bool enable, Fp interval);
  Ptr<BLLInstructionComp> FindInstructionCompByName(const std::string& name);
  Ptr<BLLInstructionComp> FindInstructionCompByUniqueId(int32_t uid);
  // Of parts that come and go while the battle runs
  void DynamicRegisterInstructionComp(Ptr<BLLInstructionComp> list);
  void DynamicUnRegisterInstructionComp(Ptr<BLLInstructionComp> list);
  void DynamicRegisterTrigger(Ptr<BLLTrigger> trigger);
  void DynamicUnRegisterTrigger(Ptr<BLLTrigger> trigger);
};

}  // namespace zarn
