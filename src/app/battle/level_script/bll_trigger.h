#pragma once

#include <string>

#include "app/battle/level_script/bll_defines.h"
#include "app/battle/level_script/bll_instruction.h"
#include "engine/scene/component.h"

namespace zarn {

class BLLInstructionComp;

enum class BLLTriggerStatus : int32_t { None = 0, Listen = 1, Execute = 2, Ended = 3, WaitRepeat = 4 };

// What a trigger is for, as its authors see it.
enum class BLLTriggerType : int32_t {
  None = 0,
  BattleRun = 1,
  TriggerExecuteEnd = 2,
  Always = 3,
  NPCKill = 10,
  NPCGroupClear = 12,
  EnterTriggerRegion = 17,
  EnterBoundsRegion = 18,
  ScriptCheck = 21,
};

// Tests its lines again and again. When they hold, it starts the list on its object.
class BLLTrigger : public Component, public IBLLInstructionHolder {
 public:
  int32_t UniqueId = 0;
  Fp CheckIntervalFp = Fp::Point1;
  BLLTriggerType TriggerType = BLLTriggerType::Always;
  UNSAVED List<Ref<BLLInstruction>> InstructionList;  // only started: a condition answers at once
  BLLConditionCheckType CheckType = BLLConditionCheckType::AllTrue;
  bool EnableRepeatTrigger = false;  // it first waits, too
  float TriggerRepeatReactivateSeconds = 10;  // 0: it doesn't listen again
  Fp TriggerRepeatReactivateSecondsFp = 10;
  bool StartEnable = true;
  std::string Comment;
  UNSAVED BLLTriggerStatus Status = BLLTriggerStatus::None;
  UNSAVED Ptr<BLLInstructionComp> Executer;

  SAVED PROPERTY Json Lines() const;
  void SetLines(const Json& lines);

  PROPERTY Ptr<BLLContainer> Root() const override { return m_Root; }
  void SetRoot(Ptr<BLLContainer> root) { m_Root = root; }
  PROPERTY const std::string& BLLName() const override { return name(); }
  const std::string& GetName() const { return name(); }
  PROPERTY int32_t SyncObjId() const { return UniqueId; }
  PROPERTY Fp TimeReactivateEllaps() const { return m_lastTimeReactivateEllaps; }
  const List<Ref<BLLInstruction>>& GetInstructionList() const override { return InstructionList; }
  Ptr<BLLVarTable> GetVarTable() override;
  PROPERTY bool HolderEnabled() const override;
  void EnableHolder() override;
  void DisableHolder(bool stopRemainingInstructions) override;

  void DoAwakeInit(Ptr<BLLContainer> parent);
  void DoUpdate(Fp dtime);
  void ChangeStatus(BLLTriggerStatus st);  // refused while its object is inactive
  void EnableTrigger();
  void DisableTrigger() { ChangeStatus(BLLTriggerStatus::None); }

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  bool FindExecuter();
  void StartExecuter();
  void updateListen();
  void updateTimeReactivate(Fp dt);

  Ptr<BLLContainer> m_Root;
  Fp m_lastCheckEllaps = 999;
  Fp m_lastTimeReactivateEllaps;
};

}  // namespace zarn
