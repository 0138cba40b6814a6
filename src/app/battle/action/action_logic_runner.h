#pragma once

#include "app/battle/values.h"

namespace zarn {

// Plays the timed items of an action. Expressions and conditions ask it for the moment.
class ActionLogicRunner : public Object {
 public:
  // Which call of a repeated item, and which copy of a bullet.
  struct LogicCallContext {
    ActionLogicTimeIntervalAndIndexPair Time;
    int32_t Duplicate = 0;
  };

  Ptr<ActionMgr> Owner;
  ActionLogicCurrentTime m_currentTimeSt;
  LogicCallContext m_LogicCallContext;

  explicit ActionLogicRunner(Ptr<ActionMgr> owner) : Owner(owner) {}
  void ResetOnInit();

  // All of these are false when an item wants the rest left out: most often it has changed the action.
  bool PrewarmByTime_BeforeActionChange(Ptr<GameActionLogic> logic, Fp time);
  void PrewarmByTime_AfterActionChange(Ptr<GameActionLogic> logic, Fp time);
  bool ActionUpdate(Ptr<GameActionLogic> logic, Fp timeStart, Fp timeEnd);
  bool ActionTimeEnd(Ptr<GameActionLogic> logic);
  void ActionInterrupted(Ptr<GameActionLogic> logic);
  void ActionStart(Ptr<GameActionLogic>) {}
  void ActionExit(Ptr<GameActionLogic>, Fp) {}
  bool ForceExecutePrewarmWithNoActionChange(Ptr<GameActionLogic> logic);
  // True when a script has dealt with the hit.
  bool ProcActionSwitchByDamageCalcStage(Ptr<GameActionLogic> logic, PlayerHitResultCalcStage calcStage, Fp curTime,
                                         Ptr<ActorHitResult> hitRes);

  PROPERTY Ptr<zarn::ActorBase> ActorBase() const;
  PROPERTY ActionLogicCurrentTime CurrentTimeSt() const { return m_currentTimeSt; }
  PROPERTY Fp CurrentTime() const { return m_currentTimeSt.EndTime; }
  PROPERTY Fp CurrentLogicCallTime() const { return m_LogicCallContext.Time.Time; }
  PROPERTY int32_t CurrentLogicCallIndex() const { return m_LogicCallContext.Time.Index; }
  PROPERTY int32_t CurrentLogicDuplicate() const { return m_LogicCallContext.Duplicate; }
  void ForceSetLogicCallContext(LogicCallContext context) { m_LogicCallContext = context; }

  // Whether an item may act. What has no conditions may.
  HIDDEN ActionLogicConditionCheckResult Check(const Ref<ActionLogicConditionGroup>& conditions);

 private:
  // When items act: at an event of their action, or in a frame, for which `None` stands.
  using Event = ActionLogicStartEndType;
  using Module = ActionMgrSkipLogicModule;

  bool IsSkipped(Module module) const;
  // Within the window
  bool IsDue(const ActionTimedTriggerer& item) const;
  bool IsDue(const ActionTimedTriggererFloat& item) const;
  bool IsInRange(const ActionTimeRangeTrigerer& item) const;  // at its end
  bool IsInRangeOrCovered(const ActionTimeRangeTrigerer& item) const;
  static bool IsAt(Event event, const auto& time) {
    return time.StartType == ActionLogicTimeType::Other && Has(time.NonTimeType, event);
  }
  // In a frame by its time, or at the event.
  bool IsDueAt(Event event, const ActionItemAtConfig& item) const;
  bool IsDueAt(Event event, const auto& time, const ActionTimeRangeTrigerer& item) const {
    return event != Event::None ? IsAt(event, time)
                                : time.StartType == ActionLogicTimeType::ByTime && IsInRangeOrCovered(item);
  }
  bool RunEvent(GameActionLogic& logic, Event event);

  // Those that are false leave out everything behind them.
  bool RunActionSwitches(GameActionLogic& logic, Event event);
  bool RunActionSwitch(ActionSwitchData& item, Fp inputDir);
  bool RunScriptCalls(GameActionLogic& logic, Event event);
  bool RunScriptCall(const ActionScriptCall& call);
  bool RunCollisionSwitches(GameActionLogic& logic);
  bool RunRaySwitches(GameActionLogic& logic);
  bool RunRaySwitch(ActionRaycastWithTime& item);
  int32_t CallScript(const ActionScriptCall& call);
  void TurnFor(ActionSwitchTurn turn, Fp inputDir = {});
  bool ChangeTo(const ActionSwitchTo& item, const std::string& name);

  void ApplyStartSpeed(GameActionLogic& logic);
  void RunMotionsAndSpeeds(GameActionLogic& logic);
  void RunMotionStops(GameActionLogic& logic, Event event);
  void RunTurn(const ActionTurn& item);
  void RunFreeMove(const FreeMoveData& item);
  void RunBlockMove(const ActionBlockMove& item);

  void RunBullets(GameActionLogic& logic, Event event);
  void EmitBullets(const Ref<AddRoleData>& item);
  void RunForceFields(GameActionLogic& logic, bool isEvent);
  void RunBuffAdditions(GameActionLogic& logic);
  void RunBuffRemovals(GameActionLogic& logic, Event event);
  void RunAuras(GameActionLogic& logic);

  void RunStates(GameActionLogic& logic);
  void RunTagChange(const ActionChangeActorTag& item);
  void RunSetTarget(const ActionSetTarget& item);
  Ptr<zarn::ActorBase> ScanTarget(const ActionSetTarget& item);
  void RunCountDowns(GameActionLogic& logic);
  void RunSkillMutes(GameActionLogic& logic, Event event);
  void RunGrabs(GameActionLogic& logic);
  void PrewarmGrabs(GameActionLogic& logic);
  void RunInstructionMatches(GameActionLogic& logic);

  void RunEffects(GameActionLogic& logic);
  void PrewarmEffectRemovals(GameActionLogic& logic);
  void RunCameraShakes(GameActionLogic& logic);
  void RunVibrations(GameActionLogic& logic);
  void RunModelAlpha(GameActionLogic& logic);
};

// The actor whose logic is running: expressions speak of it.
struct ActionLogicRunnerStaticContext {
  struct State {
    Ptr<ActorBase> Runner;
    Fp ActionTime;
  };

  PROPERTY static const State& Current() { return s_Current; }
  static void SetCurrent(const State& other) { s_Current = other; }
  HIDDEN static void SetCurrent(Ptr<ActorBase> runner);
  static void Clear() { s_Current = {}; }

 private:
  static inline State s_Current;
};

// Makes an actor the current one, and the one before it again at the end.
class HIDDEN ActionContextScope {
 public:
  ActionContextScope() = default;  // whatever changes it meanwhile
  explicit ActionContextScope(Ptr<ActorBase> runner) { ActionLogicRunnerStaticContext::SetCurrent(runner); }
  ~ActionContextScope() { ActionLogicRunnerStaticContext::SetCurrent(before); }
  ActionContextScope(const ActionContextScope&) = delete;
  ActionContextScope& operator=(const ActionContextScope&) = delete;

 private:
  const ActionLogicRunnerStaticContext::State before = ActionLogicRunnerStaticContext::Current();
};

}  // namespace zarn
