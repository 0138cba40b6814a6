/*
 * Decides, by the type of the current action, what an actor does during a frame and what follows
 * when the action runs out: standing, running, dropping, landing, squatting, lying or dying. The
 * helpers each test for one transition and try to change the action; the procs chain them by
 * priority, and the update of each kind begins with the test for death. The chains rely on the
 * bool from ChangeAction to fall back to another action. The procs keep nothing between calls, so
 * whatever lasts is read from and written to the ActionMgr and its actor.
 */
#include "app/battle/action/action_type_procs.h"

#include <array>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

// Sideways input smaller than this counts as none when a run starts or goes on.
constexpr Fp LeastDirection = Fp::Point001;
// This is -(0.5 + 0.2) = -0.7, so down has to be pressed well past halfway.
constexpr Fp SquatDirection = -Fp::FastAdd(Fp::Point5, Fp::Point2);

void LogChange(const ActionMgr& mgr, const char* reason, const std::string& action) {
  if (mgr.Owner->Logger) mgr.Owner->Logger->Log({}, Format("ActionSpec: {0}{1}", reason, action));
}

// Returns a reference to one of its arguments. The callers copy it into a string before they
// change the action, as the name may belong to the action being replaced.
const std::string& OrDefault(const std::string& name, const std::string& defaultName) {
  return name.empty() ? defaultName : name;
}

// ---- Input

bool IsStunned(const ActorBase& actor) { return actor.BuffMgr && actor.BuffMgr->BuffAttr.Stun; }

// A stun locks movement as well. An actor without a BuffMgr counts as free to move.
bool IsMoveLocked(const ActorBase& actor) {
  return IsStunned(actor) || (actor.BuffMgr && actor.BuffMgr->BuffAttr.LockInputMove);
}

// Without an Input this is false and direction is left unwritten, so callers must test the result
// before they use it.
bool GetDirection(const ActorBase& actor, Fp2& direction) { return actor.Input && actor.Input->GetMoveDir(direction); }

void MoveByInput(ActionMgr& mgr, Fp2 direction, Fp dt) {
  // The action's InputDirSpeed is scaled by the actor's final MoveSpeed, so changes to that
  // attribute reach every action that moves by input.
  mgr.DeltaMoveByInput(direction, mgr.CurrentAction->InputDirSpeed * Fp2(mgr.Owner->Attr->FinalAttr.MoveSpeed), dt);
}

void TurnAndMoveByInput(ActionMgr& mgr, Fp2 direction, Fp dt) {
  if (mgr.CurrentAction->InputDirControlsActorDir) mgr.SetActorDirByInputDir(nullptr);
  MoveByInput(mgr, direction, dt);
}

void BrakeOrStand(ActionMgr& mgr) {
  // Standing is the fallback when the brake action cannot be entered.
  if (!mgr.ChangeAction(mgr.DefaultRunBreakAction)) mgr.ChangeAction(mgr.DefaultStandAction);
}

// ---- What several kinds do. True when the action has changed.

bool DieAtZeroHP(ActionMgr& mgr) {
  FSP_TRACK(438, mgr.SkipPlatformContinuityCheck);
  ActorBase& actor = *mgr.Owner;
  const ActionType type = mgr.CurrentActionType();
  // HP stays at zero while the death plays, so without the test for Dead the action would be
  // started over on each update.
  if (type == ActionType::ProtectPassive || type == ActionType::Dead || !actor.Attr->IsHPZero()) return false;
  const bool isDown = type == ActionType::PassiveFly || type == ActionType::PassiveLie;
  // Death is put off for a downed actor with this resistance: it goes on flying or lying, and the
  // end of PassiveLie deals with it.
  if (isDown && actor.Attr->GetResistance(ActorAttrResistance::AllowPushBackDead)) return false;
  if (const Ptr<PlayerObj> player = actor.AsPlayer()) {
    // There may be no last hit, in which case no attacker is reported.
    const Ref<ActorHitResult> hit = player->LastBehitResult;
    player->OnHPZero(true, true, hit ? hit->Attacker : nullptr);
    player->ForcePlayDieEffect();
  }
  // The copy keeps the name independent of CurrentAction while that is being replaced.
  const std::string own = mgr.CurrentAction->DeadAction;
  // False when neither action can be entered, and then the caller's update carries on.
  return mgr.ChangeAction(own) || mgr.ChangeAction(ActorDefine::DefaultPlayerDeadActionName);
}

bool DropInAir(ActionMgr& mgr) {
  FSP_TRACK(439, mgr.SkipPlatformContinuityCheck);
  const ActorBase& actor = *mgr.Owner;
  // An actor that is pinned in place or exempt from dropping keeps its action even with nothing
  // under it.
  const bool holdsOn = actor.Attr->GetResistance(ActorAttrResistance::FixPosition) ||
                       actor.Attr->GetResistance(ActorAttrResistance::NoAutoDrop);
  if (holdsOn || !actor.ActorPosition->IsOffGround) return false;
  const std::string name = OrDefault(mgr.CurrentAction->DropAction, mgr.DefaultDropAction);
  LogChange(mgr, "ChangeDropAction ", name);
  mgr.ChangeAction(name);
  return true;  // also when there is no such action
}

// Begins a run, by way of the start action if that is wanted and the group has one. It needs an
// actor free to move and enough sideways input; pressing straight up or down does not start a run.
bool StartRun(ActionMgr& mgr, bool withStartAction) {
  FSP_TRACK(440, mgr.SkipPlatformContinuityCheck, withStartAction);
  const ActorBase& actor = *mgr.Owner;
  Fp2 direction;
  if (IsMoveLocked(actor) || mgr.Attr.DisableMoveInput || !GetDirection(actor, direction)) return false;
  if (MathFp::abs(direction.x) < LeastDirection) return false;
  const bool hasStart = withStartAction && mgr.m_ActionGroup->FindAction(mgr.DefaultRunStartAction);
  const bool isChanged = mgr.ChangeAction(hasStart ? mgr.DefaultRunStartAction : mgr.DefaultRunAction);
  // Read after the change, so that once a new action has begun it is that action's flag that
  // decides.
  if (mgr.CurrentAction->InputDirControlsActorDir) mgr.SetActorDirByInputDir(nullptr);
  return isChanged;
}

bool StartSquat(ActionMgr& mgr) {
  FSP_TRACK(441, mgr.SkipPlatformContinuityCheck);
  Fp2 direction;
  // Down is negative, hence the direction of the comparison: -0.5 is greater than -0.7 and is
  // refused, while -0.8 squats.
  if (IsMoveLocked(*mgr.Owner) || !GetDirection(*mgr.Owner, direction) || direction.y > SquatDirection) return false;
  const bool canSquat = mgr.m_ActionGroup && mgr.m_ActionGroup->FindAction(mgr.DefaultSquatAction);  // who flies can't
  return canSquat && mgr.ChangeAction(mgr.DefaultSquatAction);
}

// Leaves the action once the actor is in the air and its vertical velocity has turned negative. At
// the top of a jump, where the velocity is exactly zero, nothing changes yet.
void StartFall(ActionMgr& mgr) {
  FSP_TRACK(442, mgr.SkipPlatformContinuityCheck);
  const ActorPosition& position = *mgr.Owner->ActorPosition;
  // Holding a Ref keeps the old action alive, and its name readable, while ChangeAction puts
  // another in its place.
  const Ref<GameActionLogic> action(mgr.CurrentAction);
  if (!position.IsOffGround || action->BeginFallAction.empty() || position.CurPhysicsVelocity().y >= Fp::Zero) return;
  LogChange(mgr, "FallBegin ", action->BeginFallAction);
  mgr.ChangeAction(action->BeginFallAction);
}

// Picks the landing action by the speed of the fall. The hard landing is tried first, and the
// ordinary one follows if it cannot be entered; names that the action leaves empty come from the
// manager's defaults. An actor near death goes to "knockdown" whatever its speed.
bool Land(ActionMgr& mgr) {
  FSP_TRACK(443, mgr.SkipPlatformContinuityCheck, mgr.Owner->ActorPosition->LastFlyingVelocity());
  if (mgr.Owner->nearDeath) return mgr.ChangeAction("knockdown");
  const Ref<GameActionLogic> action(mgr.CurrentAction);
  const Fp hard = ActorDefine::IsPassiveState(action->ActionType) ? ActorDefine::PlayerDropEndVelocityYThreasholdPassive
                                                                  : ActorDefine::PlayerDropEndVelocityYThreasholdActive;
  // Falling is negative, so "less than" means faster: were the threshold -20, a fall at -25 would
  // land hard and one at -15 would not.
  if (mgr.Owner->ActorPosition->LastFlyingVelocity().y < hard) {
    const std::string name = OrDefault(action->DropEndHighAction, mgr.DefaultDropEndHighAction);
    LogChange(mgr, "ChangeDropAction ", name);
    if (mgr.ChangeAction(name)) return true;
  }
  const std::string name = OrDefault(action->DropEndAction, mgr.DefaultDropEndAction);
  LogChange(mgr, "ChangeDropAction ", name);
  return mgr.ChangeAction(name);
}

// A step of a run. True when it has become another action.
bool Run(ActionMgr& mgr, Fp dt) {
  ActorBase& actor = *mgr.Owner;
  if (!actor.Input) return false;
  // A locked player's run step ends here whether or not the stand action could be entered. Other
  // actors are not stopped by a lock at this point.
  if (actor.AsPlayer() && IsMoveLocked(actor)) {
    mgr.ChangeAction(mgr.DefaultStandAction);
    return true;
  }
  Fp2 direction;
  if (mgr.MovementInterruptable == ActorMovementInterruptable::None) {
    if (!GetDirection(actor, direction) || MathFp::abs(direction.x) < LeastDirection) {
      BrakeOrStand(mgr);
      return true;
    }
    // The product is negative when input and facing disagree: a sign of -1 times a facing of 1
    // gives -1. The actor is turned before the change, so the turn action starts out facing the
    // new way.
    if (!mgr.DefaultRunTurnAction.empty() && MathFp::sign(direction.x) * actor.DirFp() < Fp::Zero) {
      mgr.SetActorDirByInputDir(nullptr);
      if (mgr.ChangeAction(mgr.DefaultRunTurnAction)) return true;
    }
    if (StartSquat(mgr)) return true;
    if (mgr.CurrentAction->InputDirControlsActorDir) mgr.SetActorDirByInputDir(nullptr);
  }
  MoveByInput(mgr, direction, dt);
  return false;
}

}  // namespace

// ---- All kinds

void ActionTypeSpecificProc_Base::OnActionStarted(Ptr<ActionMgr>) {}

bool ActionTypeSpecificProc_Base::OnActionUpdate(Ptr<ActionMgr>, Fp) { return true; }

// Chooses the successor of an action that has run out. In the air the action's own DropAction
// comes first, unless the actor is exempt from dropping; if it is not entered, NextAction is
// tried. If that fails too, the actor is told through OnActionChangeEmpty.
void ActionTypeSpecificProc_Base::OnActionTimeEnd(Ptr<ActionMgr> owner, Fp dtRemain) {
  FSP_TRACK(2535, owner->SkipPlatformContinuityCheck, dtRemain);
  if (!owner->CurrentAction) return;
  ActorBase& actor = *owner->Owner;
  const Ref<GameActionLogic> action(owner->CurrentAction);
  const bool drops = !action->DropAction.empty() && actor.ActorPosition->IsOffGround &&
                     !actor.Attr->GetResistance(ActorAttrResistance::NoAutoDrop);
  if (drops) {
    LogChange(*owner, "ActionTimeEnd And Drop:", action->DropAction);
    if (owner->ChangeAction(action->DropAction)) return;
  }
  LogChange(*owner, "ActionTimeEnd And Next:", action->NextAction);
  if (!owner->ChangeAction(action->NextAction)) actor.OnActionChangeEmpty(owner->CurrentAction);
}

// ---- Each kind

bool ActionTypeSpecificProc_Default::OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) {
  FSP_TRACK(2534, owner->SkipPlatformContinuityCheck, dt);
  if (DieAtZeroHP(*owner)) return false;
  const ActorBase& actor = *owner->Owner;
  Fp2 direction;
  if (!IsMoveLocked(actor) && GetDirection(actor, direction)) TurnAndMoveByInput(*owner, direction, dt);

  const Ref<GameActionLogic> action(owner->CurrentAction);
  // Landing has to wait until ProtectTime is over, so an action that begins on the ground is not
  // ended by that same ground at once. Only these two Flyin kinds can land here.
  const bool canLand =
      owner->Time > action->ProtectTime && (action->Flyin == FlyinType::None || action->Flyin == FlyinType::NoGWithDropEnd);
  const ActorPosition& position = *actor.ActorPosition;
  // This asks for the moment of touching down without upward speed, whereas OnGroundAction below
  // is taken whenever the actor is on the ground.
  if (canLand && !action->DropEndAction.empty() && position.IsOnGroundJustNow() &&
      position.CurPhysicsVelocity().y <= Fp::Zero) {
    return Land(*owner);
  }
  if (canLand && !action->OnGroundAction.empty() && !position.IsOffGround) {
    LogChange(*owner, "Check Ground and switch:", action->OnGroundAction);
    owner->ChangeAction(action->OnGroundAction);
    return false;
  }
  // Reached only when neither landing branch was taken, so a fall and a landing cannot both change
  // the action in one update.
  StartFall(*owner);
  return true;
}

// The order is death, stun, drop, then input. A stunned actor returns before the drop test, so it
// neither drops nor reacts to input here, yet its frame goes on.
bool ActionTypeSpecificProc_Stand::OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) {
  FSP_TRACK(2533, owner->SkipPlatformContinuityCheck, dt);
  if (DieAtZeroHP(*owner)) return false;
  if (IsStunned(*owner->Owner)) return true;
  const FlyinType flyin = owner->CurrentAction->Flyin;
  if ((flyin == FlyinType::None || flyin == FlyinType::GNoDropEnd) && DropInAir(*owner)) return false;
  if (owner->Time <= owner->CurrentAction->ProtectTime) return true;
  // Squatting is asked first, so a diagonal input far enough down squats instead of running.
  return !StartSquat(*owner) && !StartRun(*owner, true);
}

bool ActionTypeSpecificProc_Move::OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) {
  FSP_TRACK(2532, owner->SkipPlatformContinuityCheck, dt);
  // The chain stops at the first step that returns true, so a run step is not taken with an action
  // that was just entered through death or a drop.
  return !DieAtZeroHP(*owner) && !DropInAir(*owner) && !Run(*owner, dt);
}

// Unlike the base, this ignores NextAction: a run lasts as long as the input does. It is entered
// again without the start action and the leftover time is spent on a step at once, so the restart
// loses no distance. If no run can begin, the actor brakes or stands.
void ActionTypeSpecificProc_Move::OnActionTimeEnd(Ptr<ActionMgr> owner, Fp dtRemain) {
  FSP_TRACK(2531, owner->SkipPlatformContinuityCheck, dtRemain);
  if (!owner->Owner->Input) return;
  if (StartRun(*owner, false)) Run(*owner, dtRemain);
  else BrakeOrStand(*owner);
}

bool ActionTypeSpecificProc_MoveAir::OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) {
  FSP_TRACK(2530, owner->SkipPlatformContinuityCheck, dt);
  if (DieAtZeroHP(*owner)) return false;
  const ActorBase& actor = *owner->Owner;
  if (!actor.Input) return true;
  Fp2 direction;
  // No least amount of direction is asked for: the air move ends when movement is locked or there
  // is no direction at all.
  if (IsMoveLocked(actor) || !GetDirection(actor, direction)) {
    BrakeOrStand(*owner);
    return false;
  }
  TurnAndMoveByInput(*owner, direction, dt);
  return true;
}

void ActionTypeSpecificProc_MoveAir::OnActionTimeEnd(Ptr<ActionMgr> owner, Fp dtRemain) {
  FSP_TRACK(2529, owner->SkipPlatformContinuityCheck, dtRemain);
  // The start action is allowed here, unlike at the end of a ground run.
  if (owner->Owner->Input) StartRun(*owner, true);
}

// While the actor is in the air, input can still turn and move it unless movement is locked, so a
// fall can be steered.
bool ActionTypeSpecificProc_Drop::OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) {
  FSP_TRACK(2528, owner->SkipPlatformContinuityCheck, dt);
  if (DieAtZeroHP(*owner)) return false;
  const ActorBase& actor = *owner->Owner;
  if (!actor.ActorPosition->IsOffGround && !Land(*owner)) return false;
  Fp2 direction;
  if (!IsMoveLocked(actor) && GetDirection(actor, direction)) TurnAndMoveByInput(*owner, direction, dt);
  return true;
}

bool ActionTypeSpecificProc_Squat::OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) {
  FSP_TRACK(2527, owner->SkipPlatformContinuityCheck, dt);
  static constexpr Fp LeastTurn = Fp::Point1;
  if (DieAtZeroHP(*owner) || DropInAir(*owner)) return false;
  ActorBase& actor = *owner->Owner;
  if (!actor.Input) return true;
  // A lock makes a player stand up; for other actors only their input decides.
  if (actor.AsPlayer() && IsMoveLocked(actor)) {
    owner->ChangeAction(owner->DefaultStandAction);
    return false;
  }
  Fp2 direction;
  if (GetDirection(actor, direction) && direction.y <= SquatDirection) {
    // The actor may turn while it squats, but a sideways drift of 0.1 or less does not flip it.
    if (MathFp::abs(direction.x) > LeastTurn) owner->SetActorDirByInputDir(nullptr);
    return true;
  }
  // Down is no longer held, so the actor rises through the transition action, or stands directly
  // if that cannot be entered. If neither works, the squat goes on.
  if (owner->ChangeAction(owner->DefaultSquatToStandAction)) return false;
  return !owner->ChangeAction(owner->DefaultStandAction);
}

// Plays the death that DieAtZeroHP put off. An actor without that resistance, or with HP left,
// takes the ordinary end and goes on to its next action.
void ActionTypeSpecificProc_PassiveLie::OnActionTimeEnd(Ptr<ActionMgr> owner, Fp dtRemain) {
  FSP_TRACK(2526, owner->SkipPlatformContinuityCheck, dtRemain);
  ActorBase& actor = *owner->Owner;
  if (!actor.Attr->GetResistance(ActorAttrResistance::AllowPushBackDead) || !actor.Attr->IsHPZero()) {
    return ActionTypeSpecificProc_Base::OnActionTimeEnd(owner, dtRemain);
  }
  // Built on first use and then shared by every actor that dies lying down, so it must not be
  // altered for a single one.
  static const Ref<EffectObjectData> lyingDeath = [] {
    auto effect = MakeRef<EffectObjectData>();
    effect->NameEx.Set("Common/dead_010");
    effect->Binding = true;
    effect->KillMode = EffectKillMode::Ignore;
    effect->BindPos = ActorBindPos::Origin;
    effect->CheckExistingByName = true;
    effect->Layer = LayerHelper::ESortingLayer::MidEffectBack;
    effect->BindDirType = ActorEffectDirType::LockDirRight;
    return effect;
  }();
  const Ptr<PlayerObj> player = actor.AsPlayer();
  // No new action is entered here, so the end can be reached again on later frames;
  // CurrentDieEffect keeps the effect from starting a second time.
  if (!player || player->CurrentDieEffect) return;
  player->StartDieEffect("DeadLie", Fp::Zero);
  if (const Ptr<ActorEffectMgr> effects = player->EffectMgr()) effects->StartActionEffect(lyingDeath);
}

// No successor is looked for: the end of this action deactivates the actor instead.
void ActionTypeSpecificProc_Dead::OnActionTimeEnd(Ptr<ActionMgr> owner, Fp dtRemain) {
  FSP_TRACK(2525, owner->SkipPlatformContinuityCheck, dtRemain);
  owner->Owner->DeactivateOnDeadEnd();
}

// Hands out one shared instance for each kind, which callers do not own. Types without a case,
// PassiveFly and ProtectPassive among them, get the default proc.
Ptr<ActionTypeSpecificProc_Base> ActionTypeSpecificProcListHolder::Get(ActionType type) {
  FSP_TRACK(444, static_cast<int32_t>(type));
  static ActionTypeSpecificProc_Default other;
  static ActionTypeSpecificProc_Stand stand;
  static ActionTypeSpecificProc_Move move;
  static ActionTypeSpecificProc_MoveAir moveAir;
  static ActionTypeSpecificProc_Drop drop;
  static ActionTypeSpecificProc_PassiveLie lie;
  static ActionTypeSpecificProc_Dead dead;
  static ActionTypeSpecificProc_Squat squat;
  switch (type) {
    case ActionType::Standby:
    case ActionType::Pose:
    case ActionType::ProtectStandby: return &stand;
    case ActionType::Walk:
    case ActionType::Run: return &move;
    case ActionType::Dead: return &dead;
    case ActionType::Drop: return &drop;
    case ActionType::MoveAir: return &moveAir;
    case ActionType::PassiveLie: return &lie;
    case ActionType::Squat: return &squat;
    default: return &other;
  }
}

}  // namespace zarn
