/*
 * Decides whether the current action goes on, and carries out what ends it: conditions, script
 * calls, collisions and rays. Each list is run by a method that returns true to go on and false
 * when the action has changed or a script answered 0; the first false ends the list. A switch can
 * turn the actor, call a script and name a new action, which is entered directly or as a skill.
 * Collisions and rays can also move the actor to the surface they met.
 */
#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/core/battle_utils.h"
#include "engine/core/format.h"
#include "fixed/fp_extra.h"
#include "fixed/fp_math.h"

// Items that lead to other actions, and those that call scripts.
namespace zarn {

// ---- What they have in common

// -1 when there is nothing to call.
int32_t ActionLogicRunner::CallScript(const ActionScriptCall& call) {
  // Switches stop on 0 only, so -1 lets the action go on like any other answer.
  const Ptr<zarn::ActorBase> actor = ActorBase();
  return actor->ScriptMgr ? actor->ScriptMgr->CallWithParams(call.Function, call.Params) : -1;
}

void ActionLogicRunner::TurnFor(ActionSwitchTurn turn, Fp inputDir) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  // Zero stands for an unknown direction; the action manager then finds the input by itself.
  const bool isInputKnown = inputDir != Fp::Zero;
  switch (turn) {
    case ActionSwitchTurn::None: break;
    case ActionSwitchTurn::ToInput:
      // Both sides of the conditional need the same type, so the result of the second call is
      // dropped by a cast to void.
      isInputKnown ? actor->SetDirFp(inputDir) : static_cast<void>(Owner->SetActorDirByInputDir(nullptr));
      break;
    case ActionSwitchTurn::ReverseFace: actor->SetDirFp(-actor->DirFp()); break;
    case ActionSwitchTurn::ReverseToInput:
      isInputKnown ? actor->SetDirFp(-inputDir) : static_cast<void>(Owner->SetActorDirByInputDirReverse(nullptr));
      break;
  }
}

// True only if the action really changed; callers go on with the old one otherwise.
bool ActionLogicRunner::ChangeTo(const ActionSwitchTo& item, const std::string& name) {
  if (item.NewActionMode == ActionSwitchActionMode::Simple) return Owner->ChangeAction(name);
  return Owner->ChangeToSkillByActionName(name, static_cast<int32_t>(item.SkillGroup),
                                          static_cast<int32_t>(item.SkillCheck));
}

// ---- On a condition

bool ActionLogicRunner::RunActionSwitches(GameActionLogic& logic, Event event) {
  if (logic.ActionSwitchs.empty() || IsSkipped(Module::ActionSwitch)) return true;
  // Compared with the end of the step: with a ProtectTime of 0.5, a step that ends at 0.48
  // switches nothing and one that ends at 0.5 does. Items that fall due earlier aren't kept for
  // later.
  if (m_currentTimeSt.EndTime < logic.ProtectTime) return true;
  for (const Ref<ActionSwitchData>& item : logic.ActionSwitchs) {
    if (!IsDueAt(event, *item->TimeCheck, *item)) continue;
    const ActionLogicConditionCheckResult check = Check(item->ConditionGroup);
    // A condition may know the input's direction better than the actor does, so it is passed on
    // for the turn. An item that passes but doesn't end the action lets the next one try.
    if (check.Passed && !RunActionSwitch(*item, check.InputDirOverride)) return false;
  }
  return true;
}

// Turns first, so that the script and the new action find the new face. The script runs before the
// name is evaluated, and its answer counts only if no change of action follows.
bool ActionLogicRunner::RunActionSwitch(ActionSwitchData& item, Fp inputDir) {
  TurnFor(item.NewActionWithAutoFace, inputDir);
  const int32_t answer = CallScript(item.ScriptCall);
  const std::string name = item.NewActionEx.Evaluate();
  if (!name.empty() && ChangeTo(item, name)) return false;
  return answer != 0;
}

// ---- Scripts

bool ActionLogicRunner::RunScriptCalls(GameActionLogic& logic, Event event) {
  if (!ActorBase()) return false;
  if (logic.ScriptCalls.empty() || IsSkipped(Module::ScriptCall)) return true;
  for (const Ref<ActionScriptCallWithTickRange>& item : logic.ScriptCalls) {
    // Items without a time or a condition group are skipped, as both are used below without a
    // further check.
    if (!item->TimeConfig || !item->ConditionGroup) continue;
    if (event != Event::None) {
      if (IsAt(event, *item->TimeConfig) && Check(item->ConditionGroup).Passed && !RunScriptCall(item->Call)) {
        return false;
      }
      continue;
    }
    if (item->TimeConfig->StartType != ActionLogicTimeType::ByTime || !Check(item->ConditionGroup).Passed) continue;
    EmissionSchedule schedule(*item->TimeConfig, m_currentTimeSt);
    for (ActionLogicTimeIntervalAndIndexPair moment; schedule.Next(moment);) {
      m_LogicCallContext.Time = moment;
      // An answer of 0 drops the remaining moments of this item and all items after it.
      if (!RunScriptCall(item->Call)) return false;
    }
  }
  return true;
}

bool ActionLogicRunner::RunScriptCall(const ActionScriptCall& call) {
  // Here a missing script manager gives false, whereas a switch takes CallScript's -1 as leave to
  // go on.
  return ActorBase()->ScriptMgr && CallScript(call) != 0;
}

// ---- On a collision

namespace {

enum class Surface { Ground, Wall, Ceiling };

Surface SurfaceOf(Fp2 normal) {
  // This is 0.7. For a normal of length 1, slopes up to about 45 degrees are ground: (0, 1) is
  // ground, (1, 0) a wall and (0, -1) a ceiling. Exactly 0.7 still counts as a wall, exactly -0.7
  // as a ceiling.
  static constexpr Fp Steep = Fp::FastAdd(Fp::Point5, Fp::Point2);
  return normal.y > Steep ? Surface::Ground : normal.y > -Steep ? Surface::Wall : Surface::Ceiling;
}

bool Accepts(ActionHitWallSwitchType wanted, Fp2 normal) {
  switch (wanted) {
    // Takes ceilings too; no other kind accepts them.
    case ActionHitWallSwitchType::HitWallAndGround: return true;
    case ActionHitWallSwitchType::HitWall: return SurfaceOf(normal) == Surface::Wall;
    case ActionHitWallSwitchType::HitGround: return SurfaceOf(normal) == Surface::Ground;
    default: return false;
  }
}

Fp2 VelocityToBounce(const ActorPosition& position, ActionGetVelocityMethod method) {
  switch (method) {
    case ActionGetVelocityMethod::MovementBased: return position.RealVelocityByDeltaPos();
    case ActionGetVelocityMethod::LastFlyPhysicalSpeed: return position.LastFlyingVelocity();
    default: return position.CurPhysicsVelocity();
  }
}

// Met by the last move, or what the next one would meet
RaycastHit2DWarp FindCollision(const ActionMgr& actions, const CollisionSwitchWithTime& item, Fp2 way, Fp length) {
  if (item.UseMoveCollideResult) return actions.Attr.LastRaycastHitInAction;
  // Looks ahead along the last move, as far as that move went plus the margin.
  return actions.Owner->ActorPosition->CheckCollideWithNoMove(
      way, length + item.LengthMargin, ActorDefine::CollisionFilterToLayerMask(item.CollisionFilter), false);
}

void SnapTo(const RaycastHit2DWarp& hit, ActorBase& actor, const CollisionSwitchWithTime& item, Fp2 from, Fp2 way) {
  // With the stored hit the actor already stands where it was stopped. Otherwise it is first moved
  // up to the surface, then pushed off along the normal: from x 0, a wall at distance 2 and a push
  // of 0.1 end at 1.9.
  const Fp2 contact = item.UseMoveCollideResult ? from : from + way * Fp2(hit.distance);
  actor.SetPositionFp(contact + hit.normal * Fp2(item.SnapExtraPush + ActorDefine::ActorGroudMargin));
}

// False when the bounce is too low to count.
bool Bounce(ActorBase& actor, const CollisionSwitchWithTime& item, Fp2 normal) {
  const Fp2 velocity = VelocityToBounce(*actor.ActorPosition, item.BounceGetVelocity);
  // Splits the velocity into the part that goes into the surface and the part along it. On flat
  // ground, (3, -4) gives (0, -4) and (3, 0).
  const Fp2 intoSurface = normal * Fp2(MathFp::dot(velocity, normal)), along = velocity - intoSurface;
  // With a BounceNormal of 0.5 the part (0, -4) comes back as (0, 2); with a BounceTangent of 1
  // the result is (3, 2).
  Fp2 bounced = -(intoSurface * Fp2(item.BounceNormal));
  const bool isTooLow = MathFp::length(bounced) < item.MinBounceNormalSpeed;
  // Too low a bounce loses its normal part but still slides on: the same velocity would end at (3,
  // 0).
  if (isTooLow) bounced = Fp2::zero;
  const Fp2 result = along * Fp2(item.BounceTangent) + bounced;
  actor.ActorPosition->ForceSetCurrentPhysicsVelocity(result);
  actor.ActorPosition->ClearInterframeStatusCached();
  if (actor.Logger) actor.Logger->Log({}, Format("Bounce:{0}", result));
  return !isTooLow;
}

void TurnBullet(BulletObj& bullet, const CollisionSwitchWithTime& item, Fp2 way, Fp2 normal) {
  static constexpr Fp LeastX = Fp::Point0001;
  Fp2 direction = way;
  switch (item.NewActionWithTurnAngleType) {
    case ActionCollisionTurnAngleType::None: return;
    case ActionCollisionTurnAngleType::Reflect: direction = MathFp::reflect(way, normal); break;
    case ActionCollisionTurnAngleType::Normal: direction = normal; break;
    case ActionCollisionTurnAngleType::Tangent:
      // What is left of the way without its part along the normal, so the bullet follows the
      // surface.
      direction = MathFp::normalizesafe(way - normal * Fp2(MathFp::dot(way, normal)));
      break;
  }
  const Fp spread = item.NewActionWithTurnAngleRandom;
  if (spread > Fp::Zero) {
    // The spread goes to both sides: 10 means anything from -10 to 10 degrees, turned into radians
    // for the rotation.
    const Fp degrees = BattleUtils::RandomRange(-spread, spread);
    direction = MathFpExtra::Fp2Rotate(direction, degrees * Fp::PiOver180);
  }
  // A direction straight up or down has no side, so it gets a tiny x from the current face.
  if (MathFp::abs(direction.x) < LeastX) direction = MathFp::normalizesafe({bullet.DirFp() * LeastX, direction.y});
  bullet.ChangeDir2(direction);
}

}  // namespace

bool ActionLogicRunner::RunCollisionSwitches(GameActionLogic& logic) {
  if (logic.CollisionSwitchList.empty() || IsSkipped(Module::ActionSwitch)) return true;
  if (m_currentTimeSt.EndTime < logic.ProtectTime) return true;
  const Ptr<zarn::ActorBase> actor = ActorBase();
  // Taken once before the loop; later items still reckon from this position, even if an earlier
  // one has snapped the actor elsewhere.
  const Fp2 move = actor->ActorPosition->PositionDeltaFromLastFrame(), from = actor->PositionFp();
  // The move has to be long enough to give a direction, as it is divided by its length below.
  if (MathFp::maxabscomponent(move) < BattleDefine::ValidMinSpeedToChangeDir / 30) return true;
  const Fp length = MathFp::length(move);
  const Fp2 way = move / Fp2(length);

  for (const Ref<CollisionSwitchWithTime>& item : logic.CollisionSwitchList) {
    if (!IsInRange(*item) || !Check(item->ConditionGroup).Passed) continue;
    const RaycastHit2DWarp hit = FindCollision(*Owner, *item, way, length);
    // Only a move against the normal is a collision. An actor that leaves the surface or slides
    // along it is ignored.
    if (!hit || MathFp::dot(move, hit.normal) >= Fp::Zero || !Accepts(item->HitWallOrGround, hit.normal)) continue;

    // Snapping comes before the bounce and the turn, so these start from the surface.
    if (item->SnapToHit) SnapTo(hit, *actor, *item, from, way);
    bool isTooLow = false;
    if (item->Bounce) isTooLow = !Bounce(*actor, *item, hit.normal);
    else actor->ActorPosition->ClearInterframeStatusCached();
    TurnFor(item->NewActionWithAutoFace);
    // Uses the way from before the bounce; a reflection of the new velocity would point back into
    // the surface.
    if (const Ptr<BulletObj> bullet = actor->AsBullet()) TurnBullet(*bullet, *item, way, hit.normal);

    bool isGoingOn = item->ScriptCall.Function.empty() || CallScript(item->ScriptCall) != 0;
    if (const std::string name = item->NewActionEx.Evaluate(); !name.empty()) {
      // With OnBounceTooLow the action changes only after a bounce below MinBounceNormalSpeed.
      // Otherwise the next item has its turn.
      if (item->BounceChangeAction == ActionBounceChangeActionType::OnBounceTooLow && !isTooLow) continue;
      if (actor->Logger) actor->Logger->Log({}, "CollisionSwitch:" + name);
      if (ChangeTo(*item, name)) isGoingOn = false;
    }
    // Forgets the stored hit, so that items using the move's result don't answer to it again.
    if (item->ResetCollisionResult) Owner->Attr.LastRaycastHitInAction.Reset();
    if (!isGoingOn) return false;
  }
  return true;
}

// ---- On what a ray meets

bool ActionLogicRunner::RunRaySwitches(GameActionLogic& logic) {
  if (logic.RaycastList.empty() || IsSkipped(Module::ActionSwitch)) return true;
  if (m_currentTimeSt.EndTime < logic.ProtectTime) return true;
  for (const Ref<ActionRaycastWithTime>& item : logic.RaycastList) {
    if (!IsInRange(*item) || !Check(item->ConditionGroup).Passed) continue;
    if (!RunRaySwitch(*item)) return false;
  }
  return true;
}

bool ActionLogicRunner::RunRaySwitch(ActionRaycastWithTime& item) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  const ActionRaycastConf& ray = *item.Raycast;
  Fp2 origin = actor->TransformPointToGlobal(ray.Offset);
  const Fp2 direction = actor->TransformDirToGlobal(ray.Dir);
  Fp length = ray.MaxDist;
  if (ray.DistanceType == ActorRaycastDistanceType::SpeedRef) {
    const Fp moved = MathFp::dot(actor->ActorPosition->PositionDeltaFromLastFrame(), direction);
    // Only the part of the last move along the ray counts: 0.3 forward with a margin of 0.1 gives
    // 0.4, and a move backward gives the margin alone.
    length = MathFp::max(moved, Fp::Zero) + ray.LengthMargin;
  }
  if (ray.DoubleDirection) {
    // One ray covers both sides by starting behind the origin: from 5 with a length of 2 it runs
    // from 3 to 7. It is cast from the far side, so a hit behind the origin is met first.
    origin -= direction * Fp2(length);
    length *= Fp(2);
  }
  const RaycastHit2DWarp hit = BattleUtils::RayCastGround(
      origin, direction, length, ActorDefine::CollisionFilterToLayerMask(ray.CollisionFilter), false);
  const bool hasHit = static_cast<bool>(hit);
  // The item acts on a hit, or on a miss if EnableWhenNotHit is set; in the other case the action
  // simply goes on.
  if (hasHit == item.EnableWhenNotHit) return true;

  // An item that acts on a miss has no point to snap to.
  if (item.SnapToHit && hasHit) {
    const Fp push = item.SnapExtraPush + ActorDefine::ActorCharactorControllerGenericMargin;
    actor->SetPositionFp(hit.point + hit.normal * Fp2(push));
  }
  // The script is called before the turn here, so it still sees the old face.
  const bool isGoingOn = item.ScriptCall.Function.empty() || CallScript(item.ScriptCall) != 0;
  TurnFor(item.NewActionWithAutoFace);
  if (const std::string name = item.NewActionEx.Evaluate(); !name.empty()) {
    if (actor->Logger) actor->Logger->Log({}, "RaycastSwitch:" + name);
    if (ChangeTo(item, name)) return false;
  }
  // Reached without a new action or when the change was refused; then the script's answer decides.
  return isGoingOn;
}

}  // namespace zarn
