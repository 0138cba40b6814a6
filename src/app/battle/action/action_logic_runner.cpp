/*
 * Works through the items of an action in passes: a prewarm before and one after the action
 * change, the update of a frame, and the end or interruption. PrewarmByTime_BeforeActionChange and
 * ActionUpdate store a time window in m_currentTimeSt; the prewarm after the change reads the
 * window left there, so it has to come second. In ActionUpdate and RunEvent, switches and script
 * calls go ahead of the other items because they may change the action. When one of them returns
 * false, the items behind it are left out.
 */
#include "app/battle/action/action_logic_runner.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/conditions.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/core/actor_hit_result.h"

namespace zarn {

Ptr<zarn::ActorBase> ActionLogicRunner::ActorBase() const { return Owner ? Owner->Owner : nullptr; }

void ActionLogicRunner::ResetOnInit() {
  m_currentTimeSt.SetZero();
  m_LogicCallContext = {};
}

// ---- When

bool ActionLogicRunner::IsSkipped(Module module) const { return Has(Owner->SkipActionLogics, module); }

bool ActionLogicRunner::IsDue(const ActionTimedTriggerer& item) const {
  return item.CheckActionTimeTriggerer(m_currentTimeSt.StartTime, m_currentTimeSt.EndTime);
}

bool ActionLogicRunner::IsDue(const ActionTimedTriggererFloat& item) const {
  return item.CheckActionTimeTriggerer(m_currentTimeSt.StartTime, m_currentTimeSt.EndTime);
}

bool ActionLogicRunner::IsInRange(const ActionTimeRangeTrigerer& item) const {
  return item.CheckActionTimeTriggerer(m_currentTimeSt.EndTime);
}

bool ActionLogicRunner::IsInRangeOrCovered(const ActionTimeRangeTrigerer& item) const {
  return item.CheckActionTimeTiiggererWithContainingCheck(m_currentTimeSt.StartTime, m_currentTimeSt.EndTime);
}

// StartType decides whether an item waits for the clock or for an event. With Event::None, a
// ByTime item is compared with the window; with Event::Interrupt, only an item of type Other whose
// NonTimeType holds Interrupt is due, whatever the time.
bool ActionLogicRunner::IsDueAt(Event event, const ActionItemAtConfig& item) const {
  if (event != Event::None) return IsAt(event, *item.TimeConfig);
  return item.TimeConfig->StartType == ActionLogicTimeType::ByTime && IsDue(item);
}

ActionLogicConditionCheckResult ActionLogicRunner::Check(const Ref<ActionLogicConditionGroup>& conditions) {
  ActionLogicConditionCheckResult result{.Passed = true};
  if (conditions) conditions->ActorCheck(this, ActorBase(), result);
  return result;
}

// ---- The passes. Actions are held for as long as they are played: their group may be let go meanwhile.

bool ActionLogicRunner::PrewarmByTime_BeforeActionChange(Ptr<GameActionLogic> logic, Fp time) {
  if (!logic) return false;
  const Ref<GameActionLogic> action(logic);
  // A start speed at zero or earlier is applied here, and ActionUpdate takes only later ones, so
  // the same speed is not applied by both.
  if (action->StartSpeed && action->StartSpeed->Time <= Fp::Zero) ApplyStartSpeed(*action);
  // The window reaches past the starting time by twice the prewarm time, so that items shortly
  // after the start act at once. With a prewarm time of 0.02 and a start at 0, it would run from 0
  // to 0.04.
  m_currentTimeSt = {.TimeType = ActionLogicCurrentTimeType::Starting,
                     .StartTime = time,
                     .EndTime = time + ActorDefine::ActionRunnerPrewarmTime * 2};
  RunStates(*action);
  RunSkillMutes(*action, Event::Start);
  RunSkillMutes(*action, Event::None);
  RunModelAlpha(*action);
  PrewarmGrabs(*action);
  PrewarmEffectRemovals(*action);
  return RunEvent(*action, Event::Start);
}

// Sets no window of its own and leaves the time argument unused. Removals run twice, for the start
// event and by time.
void ActionLogicRunner::PrewarmByTime_AfterActionChange(Ptr<GameActionLogic> logic, Fp) {
  if (!logic) return;
  const Ref<GameActionLogic> action(logic);
  RunBuffAdditions(*action);
  RunBuffRemovals(*action, Event::Start);
  RunBuffRemovals(*action, Event::None);
}

bool ActionLogicRunner::ActionUpdate(Ptr<GameActionLogic> logic, Fp timeStart, Fp timeEnd) {
  if (!logic) return true;
  const Ref<GameActionLogic> action(logic);
  m_currentTimeSt = {.TimeType = ActionLogicCurrentTimeType::Running, .StartTime = timeStart, .EndTime = timeEnd};
  if (action->StartSpeed && action->StartSpeed->Time > Fp::Zero && IsDue(*action->StartSpeed)) {
    ApplyStartSpeed(*action);
  }
  // The first of these to return false ends the frame for this action: its motions, hit boxes,
  // bullets and buffs no longer run.
  if (!RunActionSwitches(*action, Event::None) || !RunScriptCalls(*action, Event::None) || !RunCollisionSwitches(*action) ||
      !RunRaySwitches(*action)) {
    return false;
  }
  RunMotionsAndSpeeds(*action);
  if (!IsSkipped(Module::HitBox)) ActorBase()->AttackBoxMgr->UpdateHitBoxs(action, timeEnd);
  RunBullets(*action, Event::None);
  RunForceFields(*action, false);
  if (!IsSkipped(Module::Effect)) {
    RunEffects(*action);
    RunModelAlpha(*action);
  }
  RunCountDowns(*action);
  RunSkillMutes(*action, Event::None);
  RunStates(*action);
  RunBuffAdditions(*action);
  RunBuffRemovals(*action, Event::None);
  for (const auto& limit : action->PlatMoveLimit) {
    // It would last for all of an action that a script has changed to.
    if (Owner->CurrentAction == action && IsInRange(*limit)) Owner->Attr.SetPlatformMoveConf(ActorBase(), limit);
  }
  RunAuras(*action);
  RunGrabs(*action);
  RunInstructionMatches(*action);
  for (const auto& lock : action->DisableMoveInputs) {
    if (IsInRange(*lock)) Owner->Attr.DisableMoveInput = true;
  }
  return true;
}

bool ActionLogicRunner::ActionTimeEnd(Ptr<GameActionLogic> logic) {
  if (!logic) return true;
  const Ref<GameActionLogic> action(logic);
  RunSkillMutes(*action, Event::TimeEnd);
  RunBuffRemovals(*action, Event::TimeEnd);
  return RunEvent(*action, Event::TimeEnd);
}

void ActionLogicRunner::ActionInterrupted(Ptr<GameActionLogic> logic) {
  if (!logic) return;
  const Ref<GameActionLogic> action(logic);
  RunSkillMutes(*action, Event::Interrupt);
  RunBuffRemovals(*action, Event::Interrupt);
  // The result is dropped, since the caller is leaving the action whatever the items answer.
  RunEvent(*action, Event::Interrupt);
}

bool ActionLogicRunner::RunEvent(GameActionLogic& logic, Event event) {
  if (!RunActionSwitches(logic, event) || !RunScriptCalls(logic, event)) return false;
  RunBullets(logic, event);
  RunForceFields(logic, true);
  RunMotionStops(logic, event);
  return true;
}

bool ActionLogicRunner::ForceExecutePrewarmWithNoActionChange(Ptr<GameActionLogic> logic) {
  if (!logic) return false;
  const Ref<GameActionLogic> action(logic);
  return RunActionSwitches(*action, Event::Start) && RunScriptCalls(*action, Event::Start);
}

bool ActionLogicRunner::ProcActionSwitchByDamageCalcStage(Ptr<GameActionLogic> logic, PlayerHitResultCalcStage calcStage,
                                                          Fp curTime, Ptr<ActorHitResult> hitRes) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  // Without an action, an actor or a script manager the answer is true, as for a hit that a script
  // has dealt with. False means that no notice had a script that returned 1.
  if (!logic || !actor || !actor->ScriptMgr) return true;
  const Ref<GameActionLogic> action(logic);
  const ActionContextScope context(actor);
  for (const Ref<ActionBehitNotifyData>& notice : action->BehitNotify) {
    // A notice without conditions is passed over here, although Check would let it act.
    if (!notice || !notice->ConditionGroup || notice->ScriptCall.Function.empty()) continue;
    if (notice->HitResCalcStage != calcStage) continue;
    if (!notice->CheckActionTimeTriggerer(curTime)) continue;
    if (!Check(notice->ConditionGroup).Passed) continue;
    const ActionScriptCall& call = notice->ScriptCall;
    if (actor->ScriptMgr->CallWithParams(call.Function, call.Params, Any(hitRes)) == 1) return true;
  }
  return false;
}

// ---- Whose logic runs

void ActionLogicRunnerStaticContext::SetCurrent(Ptr<ActorBase> runner) {
  // Takes the start of the window, while CurrentTime gives its end: in an update from 0.10 to 0.13
  // this is 0.10. It is read once and doesn't follow when the window moves on.
  s_Current = {.Runner = runner, .ActionTime = runner->ActionMgr->ActionRunner.CurrentTimeSt().StartTime};
}

}  // namespace zarn
