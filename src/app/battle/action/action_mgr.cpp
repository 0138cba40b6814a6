/*
 * Sets up the action state of an actor, answers questions about its actions and turns input into
 * direction and movement. ResetOnInit clears the whole run of actions, while InitActionGroup fills
 * the manager's own group from a given one and resets only what depends on it. The queries look in
 * that group by name, or at CurrentAction, and have a fallback for when there is none. Input goes
 * through SideOfInput to the actor's direction, or through DeltaMoveByInput to its position.
 */
#include "app/battle/action/action_mgr.h"

#include <algorithm>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/i_input.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"
#include "math/support/pvp_define.h"

namespace zarn {

ActionMgr::ActionMgr(Ptr<ActorBase> owner) : Owner(owner), ActionRunner(this) {
  FSP_TRACK(2570, owner);
  Attr.ResetAtChangeAction();
}

ActionMgr::~ActionMgr() = default;

// InitActionGroup calls this too, so only the names set here go back to their defaults with a new
// group. The names for run start, run turn and squat are reset in ResetOnInit alone and outlive a
// change of group.
void ActionMgr::ResetDefaultActions() {
  DefaultStandAction = "stand";
  DefaultRunAction = "run";
  DefaultRunBreakAction = "runBrake";
  DefaultDropAction = "drop";
  DefaultDropEndAction = "dropend";
  DefaultDropEndHighAction = "dropend3";
}

void ActionMgr::ResetOnInit() {
  FSP_TRACK(2569);
  Time = Fp::Zero;
  ActionChangeAutoId = 0;
  Attr.ResetOnInit();
  ActionRunner.ResetOnInit();
  LastActionChangeParams.SetZero();
  CurrentAction = LastAction = nullptr;
  ActionTypeSpecific = nullptr;
  FromAction.clear();
  m_actionChangeLimit.clear();
  m_HitBackActions.clear();
  m_HitBackActionsCacheInited = m_ActionChangedFresh = false;
  MovementInterruptable = ActorMovementInterruptable::None;
  SkipActionLogics = ActionMgrSkipLogicModule::None;
  m_lastEffectRotateDir = Fp::Zero;
  SkipPlatformContinuityCheck = false;
  ResetDefaultActions();
  DefaultRunStartAction = "runStart";
  DefaultRunTurnAction.clear();
  DefaultSquatAction = "squat";
  DefaultSquatToStandAction = "squat_to_stand";
}

void ActionMgr::InitActionGroup(Ptr<ActionLogicGroup> actionGroup) {
  FSP_TRACK(2568);
  // The group object is made once and refilled afterwards, so pointers handed out by ActionGroup
  // stay good until Release.
  if (!m_ActionGroup) m_ActionGroup = MakeOwn<ActionLogicGroup>();
  if (actionGroup) {
    m_ActionGroup->_overrideName = actionGroup->ActionLogicGroupName();
    m_ActionGroup->ALGType = actionGroup->ALGType;
    m_ActionGroup->SkeletonDataAssetRefList = actionGroup->SkeletonDataAssetRefList;
    m_ActionGroup->AutoRestoreToDefaultPose = actionGroup->AutoRestoreToDefaultPose;
    m_ActionGroup->CurSkeletonIndex = 0;
    m_ActionGroup->_actions = actionGroup->Actions();
    // The cache belongs to the list that has just been replaced, so it must be cleared after
    // _actions is set and before anyone looks up a name.
    m_ActionGroup->ClearCache();
    if (actionGroup->IsVarient()) m_ActionGroup->VarientSourceNameCached = actionGroup->VarientSourceNameSource();
    // The list is the manager's own but the actions in it are shared with the source group, so
    // this rebuild touches the same objects.
    for (const Ref<GameActionLogic>& action : m_ActionGroup->_actions) action->RebuildCacheConfigAtLoading();
  }
  Attr.ResetAtChangeAction();
  ResetDefaultActions();
  LastAction = nullptr;
  m_lastEffectRotateDir = Fp::Zero;
  SkipActionLogics = ActionMgrSkipLogicModule::None;
}

void ActionMgr::Release() {
  FSP_TRACK(2567);
  m_ActionGroup = nullptr;
}

Ptr<ActionLogicGroup> ActionMgr::ActionGroup() const { return m_ActionGroup; }

std::string ActionMgr::CurrentActionName() const { return CurrentAction ? CurrentAction->Name : std::string(); }

ActionType ActionMgr::CurrentActionType() const { return CurrentAction ? CurrentAction->ActionType : ActionType::None; }

Fp ActionMgr::CurrentActionDuration() const { return CurrentAction ? CurrentAction->TotalDuration : Fp::Zero; }

std::string ActionMgr::CurrentDeadAction() const {
  if (CurrentAction && !CurrentAction->DeadAction.empty()) return CurrentAction->DeadAction;
  return ActorDefine::DefaultPlayerDeadActionName;
}

// An unknown action gives -1 and a line in the log, so callers have to tell that from a real
// length before they add it up.
Fp ActionMgr::GetActionDuration(const std::string& actionName) const {
  FSP_TRACK(2566);
  const Ptr<GameActionLogic> action = m_ActionGroup ? m_ActionGroup->FindAction(actionName) : nullptr;
  if (action) return action->TotalDuration;
  if (Owner->Logger) Owner->Logger->Log({}, "Cant find new action: " + actionName);
  return -1;
}

// Follows NextAction from action to action and adds up the durations until the stand action, an
// empty name or an unknown one. With 0.5 leading to 1.0 and then to stand, the result is 1.5. It
// is -1 when the chain comes back to an action it has passed, or when the sum goes beyond 15;
// exactly 15 still counts.
Fp ActionMgr::GetActionSpontaneousDuration(const std::string& actionName) const {
  FSP_TRACK(2565);
  static constexpr Fp Endless = -1, Longest = 15;
  if (!m_ActionGroup) return Endless;
  Fp sum;
  List<std::string> passed;
  for (std::string name = actionName; !name.empty();) {
    // Stand ends the chain without adding its own length. Only when nothing has been added yet, as
    // when the question is about stand itself, does its own duration come back.
    if (name == DefaultStandAction) return sum == Fp::Zero ? GetActionDuration(name) : sum;
    if (passed.Contains(name)) return Endless;
    passed.push_back(name);
    const Ptr<GameActionLogic> action = m_ActionGroup->FindAction(name);
    if (!action) return sum;
    if (action->TotalDuration < Endless) return Endless;
    sum += action->TotalDuration;
    if (sum > Longest) return Endless;
    name = action->NextAction;
  }
  return sum;
}

Fp ActionMgr::GetCurveValue(const std::string& name, Fp nullDefault) const {
  FSP_TRACK(2564, nullDefault);
  // Reads the curve at the end of the runner's window, not at Time.
  return GetCurveValue(name, ActionRunner.CurrentTime(), nullDefault);
}

Fp ActionMgr::GetCurveValue(const std::string& name, Fp time, Fp nullDefault) const {
  FSP_TRACK(2563, time, nullDefault);
  if (!CurrentAction) return nullDefault;
  for (const Ref<ActionValueCurve>& curve : CurrentAction->ValueCurve) {
    // The first curve with this key decides. If it holds no CurveFp, the default comes back and
    // later curves with the same key aren't tried.
    if (curve->Key == name) return curve->CurveFp ? curve->CurveFp->Evaluate(time) : nullDefault;
  }
  return nullDefault;
}

Ptr<GameActionLogic> ActionMgr::GetRandomHitBackAction() {
  FSP_TRACK(2562);
  // The passive actions are gathered on the first call and kept, so later calls only draw from the
  // list. ResetOnInit empties it and lets it be gathered anew.
  if (!m_HitBackActionsCacheInited && m_ActionGroup) {
    for (const Ref<GameActionLogic>& action : m_ActionGroup->Actions()) {
      if (action->ActionType == ActionType::Passive) m_HitBackActions.push_back(action);
    }
  }
  m_HitBackActionsCacheInited = true;
  if (m_HitBackActions.empty()) return {};
  return m_HitBackActions[BattleUtils::RandomRangeInt(0, m_HitBackActions.Count())];
}

// ---- Input

namespace {

constexpr Fp LeastTurn = Fp::Point0001;

// 1 or -1 to the side of the input, 0 without one.
Fp SideOfInput(const ActorBase& owner, Ptr<IInput> input) {
  // An input given by the caller goes before the actor's own.
  const Ptr<IInput> source = input ? input : Ptr<IInput>(owner.Input);
  Fp2 direction;
  if (!source || !source->GetMoveDir(direction)) return Fp::Zero;
  // Both comparisons are strict, so an x right at LeastTurn still counts as no input and the actor
  // keeps facing as it did.
  return direction.x > LeastTurn ? Fp(1) : direction.x < -LeastTurn ? Fp(-1) : Fp::Zero;
}

}  // namespace

bool ActionMgr::SetActorDirByInputDir(Ptr<IInput> input) {
  FSP_TRACK(2561);
  const Fp side = SideOfInput(*Owner, input);
  if (side != Fp::Zero) Owner->SetDirFp(side);
  return side != Fp::Zero;
}

bool ActionMgr::SetActorDirByInputDirReverse(Ptr<IInput> input) {
  FSP_TRACK(2560);
  const Fp side = SideOfInput(*Owner, input);
  if (side != Fp::Zero) Owner->SetDirFp(-side);
  return side != Fp::Zero;
}

// The product is taken for each axis: a speed of (4, 0), an input of (1, 0) and a step of 0.05 add
// a move of (0.2, 0). A speed of zero on both axes adds none, yet the result is true then as well.
bool ActionMgr::DeltaMoveByInput(Fp2 inputDir, Fp2 moveSpeed, Fp deltaTime) {
  FSP_TRACK(2559, inputDir, moveSpeed, deltaTime);
  if (MathFp::maxabscomponent(moveSpeed) <= Fp::Zero) return true;
  const Fp2 move = moveSpeed * inputDir * Fp2(deltaTime);
  Owner->ActorPosition->AddMove(move);
  if (ActorPosition::ActorPositionUseLogger && Owner->Logger) {
    Owner->Logger->LogMove(Format("AddMove:DeltaMoveByInput=<{0}, {1}>", move.x, move.y));
  }
  return true;
}

void ActionMgr::SetTime(float time) {
  FSP_TRACK(2558, time);
  Time = PvpDefine::GetFpEditor(time);
}

}  // namespace zarn
