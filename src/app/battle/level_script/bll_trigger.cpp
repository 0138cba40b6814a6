/*
 * Runs a small state machine that tests condition lines and starts the instruction list on the
 * same object when they hold. DoAwakeInit has to come before the updates, as it sets the container
 * and loads the lines; from then on DoUpdate acts by Status. Listen leads to Execute, and once the
 * list has ended the trigger goes to Ended, or to WaitRepeat if it repeats, from where it listens
 * again after a pause. ChangeStatus is the way between them and starts the list itself.
 */
#include "app/battle/level_script/bll_trigger.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "engine/scene/game_object.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

Json BLLTrigger::Lines() const { return WriteLines(InstructionList); }
void BLLTrigger::SetLines(const Json& lines) { InstructionList = ReadLines(lines); }

void BLLTrigger::Awake() {
  // An Fp pause still at 10 takes over the float one: 3 and 10 become 3 and 3, while an Fp of 5
  // stays 5.
  constexpr Fp usual = 10;
  // Data may give the pause only once.
  if (TriggerRepeatReactivateSecondsFp == usual) TriggerRepeatReactivateSecondsFp = Fp(TriggerRepeatReactivateSeconds);
  FindExecuter();
}

void BLLTrigger::OnDestroy() {
  for (int i = 0; i < InstructionList.Count(); ++i) InstructionList[i]->OnDestroy();
  InstructionList.clear();
}

Ptr<BLLVarTable> BLLTrigger::GetVarTable() { return m_Root ? Ptr<BLLVarTable>(m_Root->GlobalVars) : nullptr; }
bool BLLTrigger::HolderEnabled() const { return gameObject().activeInHierarchy(); }
void BLLTrigger::EnableHolder() { gameObject().SetActive(true); }

void BLLTrigger::DisableHolder(bool stopRemainingInstructions) {
  // The status has to change before the object is switched off, since ChangeStatus refuses
  // afterwards.
  if (stopRemainingInstructions && Status == BLLTriggerStatus::Execute) {
    ChangeStatus(EnableRepeatTrigger ? BLLTriggerStatus::WaitRepeat : BLLTriggerStatus::Ended);
  }
  gameObject().SetActive(false);
}

void BLLTrigger::DoAwakeInit(Ptr<BLLContainer> parent) {
  m_Root = parent;
  m_lastCheckEllaps = CheckIntervalFp;  // at once, also in a stage that begins anew: some have only just come to it
  m_lastTimeReactivateEllaps = {};
  for (int i = 0; BattleBase::Cur && i < InstructionList.Count(); ++i) {
    const Ref<BLLInstruction> line = InstructionList[i];
    line->LineNum = i;
    line->OnLoadDone(this);
  }
  if (StartEnable) EnableTrigger();
  else DisableTrigger();
}

void BLLTrigger::EnableTrigger() {
  ChangeStatus(EnableRepeatTrigger ? BLLTriggerStatus::WaitRepeat : BLLTriggerStatus::Listen);
}

void BLLTrigger::ChangeStatus(BLLTriggerStatus st) {
  if (!gameObject().activeInHierarchy()) return;
  FSP_TRACK(548, UniqueId, static_cast<int32_t>(st));
  // Set before the list starts, because its lines run inside this call and may change the status
  // again.
  Status = st;
  if (st == BLLTriggerStatus::Execute && FindExecuter()) StartExecuter();
}

bool BLLTrigger::FindExecuter() {
  if (!Executer) Executer = GetComponent<BLLInstructionComp>();
  return static_cast<bool>(Executer);
}

void BLLTrigger::StartExecuter() {
  const BLLContainer::Running running(m_Root);
  const Ref<BLLInstructionComp> list(Executer);
  list->DoStart();
  // An update without time lets the list begin in the same frame in which the conditions held.
  list->DoUpdate(Fp::Zero);
}

void BLLTrigger::DoUpdate(Fp dtime) {
  switch (Status) {
    case BLLTriggerStatus::Listen:
      m_lastCheckEllaps += dtime;
      // With an interval of 0.1 and frames of 0.04, every third frame tests. The surplus of 0.02
      // is dropped, as updateListen starts again from zero.
      if (m_lastCheckEllaps >= CheckIntervalFp) updateListen();
      break;
    case BLLTriggerStatus::Execute:
      // Kept at zero while the list runs, so that the pause counts from its end and not from its
      // start.
      m_lastTimeReactivateEllaps = {};
      if (!Executer || !Executer->IsEnded()) break;
      ChangeStatus(EnableRepeatTrigger ? BLLTriggerStatus::WaitRepeat : BLLTriggerStatus::Ended);
      break;
    case BLLTriggerStatus::WaitRepeat:
      if (EnableRepeatTrigger) updateTimeReactivate(dtime);
      break;
    default: break;
  }
}

void BLLTrigger::updateListen() {
  // A line may destroy this trigger. The reference keeps it alive until the loop is done, and as
  // OnDestroy clears the list, reading the count anew ends the loop.
  const Ref<BLLTrigger> self(this);
  const BLLContainer::Running running(m_Root);
  m_lastCheckEllaps = {};
  int32_t trueCount = 0, falseCount = 0;
  for (int i = 0; i < InstructionList.Count(); ++i) {
    const Ref<BLLInstruction> line = InstructionList[i];
    // Each line is started, even after one has failed, because CheckType needs both counts. Its
    // status is then forced, as conditions get no updates here.
    line->DoStart();
    const bool isTrue = line->ReturnValue > 0;
    ++(isTrue ? trueCount : falseCount);
    line->ForceChangeStatus(isTrue ? BLLInstructionStatus::Succ : BLLInstructionStatus::Fail);
  }
  if (BLLDefines::ConditionCheckTypeToResult(CheckType, trueCount, falseCount)) ChangeStatus(BLLTriggerStatus::Execute);
}

void BLLTrigger::updateTimeReactivate(Fp dt) {
  m_lastTimeReactivateEllaps += dt;
  if (TriggerRepeatReactivateSeconds <= 0 || m_lastTimeReactivateEllaps < TriggerRepeatReactivateSecondsFp) return;
  m_lastTimeReactivateEllaps = {};
  ChangeStatus(BLLTriggerStatus::Listen);
  // Tests right away instead of waiting for another interval. If the conditions don't hold, it
  // goes on listening.
  updateListen();
}

}  // namespace zarn
