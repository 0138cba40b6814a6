/*
 * Turns an action's movement items into velocities, motions, facing and direct moves of its actor.
 * The start speed is applied on its own, while RunMotionsAndSpeeds does the rest in a fixed order:
 * physics, speeds, motions and their stops, turns, free moves and at last the pushes out of other
 * actors. Later steps build on earlier ones, as free movement reads the face that a turn has just
 * set. Time comes from the runner's current step, and the chosen physics and start speed are left
 * in the action manager's attributes.
 */
#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"

// Items that move an actor or turn it.
namespace zarn {
namespace {

// Differences in facing and sideways input up to this size count as none, so the face doesn't
// flicker.
constexpr Fp LeastTurn = Fp::Point0001;

Fp2 VelocityToInherit(const ActorBase& actor, ActionLogicInheritSpeedFrom from) {
  switch (from) {
    case ActionLogicInheritSpeedFrom::RealSpeed: return actor.ActorPosition->RealVelocityByDeltaPos();
    case ActionLogicInheritSpeedFrom::CasterRealSpeed: {
      // An actor without a caster inherits from itself.
      const ActorBase& source = actor.m_Caster ? *actor.m_Caster : actor;
      return source.ActorPosition->RealVelocityByDeltaPos();
    }
    default: return actor.ActorPosition->CurPhysicsVelocity();
  }
}

void AddVelocityIfAny(ActorPosition& position, Fp2 velocity) {
  if (MathFp::maxabscomponent(velocity) > Fp::Zero) position.AddVelocity(velocity);
}

// How far `actor` has to go so that it no longer stands in `other`.
Fp PushOut(const ActorBase& actor, const ActorBase& other, ActionMoveBlockDir direction) {
  static constexpr Fp Gap = ActorDefine::ActorCharactorControllerGenericMargin;
  const RectFp own = actor.GlobalSceneColliderRect(), block = other.GlobalSceneColliderRect();
  const Fp face = actor.DirFp();
  // By Face, the push goes against the facing or is zero, and whether the actor moved doesn't
  // matter. The check of the last move further down holds for the other directions only.
  if (direction == ActionMoveBlockDir::Face) {
    if (face > Fp::Zero) return MathFp::min(block.x() - own.x() - Gap, Fp::Zero);
    if (face < Fp::Zero) return MathFp::max(block.x() + block.width() - own.x() + Gap, Fp::Zero);
    return Fp::Zero;
  }
  // Left is the way out past the block's left edge, right the one past its right edge. With own 4
  // to 6 and block 5 to 8, and Gap left aside, they are -1 and 4.
  const Fp left = block.x() - (own.x() + own.width()) - Gap, right = block.x() + block.width() - own.x() + Gap;
  // The shorter way wins, here -1; when both are equally long it is the left one.
  const Fp push = right < -left ? right : left;
  // Who stands still, or leaves already, isn't pushed.
  const Fp moved = actor.ActorPosition->PositionDeltaFromLastFrame().x;
  // The push has to oppose the last move: -1 is kept after a move of 0.2 to the right, but becomes
  // 0 after one to the left or none.
  const bool isAgainstMove = push > Fp::Zero ? moved < Fp::Zero : moved > Fp::Zero;
  return isAgainstMove ? push : Fp::Zero;
}

}  // namespace

// Expects logic.StartSpeed to be set. What is inherited comes first, since it replaces the current
// velocity and would otherwise wipe out the new speed.
void ActionLogicRunner::ApplyStartSpeed(GameActionLogic& logic) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  ActorPosition& position = *actor->ActorPosition;
  const ActionStartSpeed& start = *logic.StartSpeed;
  Owner->Attr.StartSpeed = logic.StartSpeed;
  // Velocity can only be added here, so the difference is: to get from 10 to 3, -7 is added.
  AddVelocityIfAny(position,
                   VelocityToInherit(*actor, start.InheritFrom) * start.InheritSpeed - position.CurPhysicsVelocity());

  Fp2 speed = actor->TransformDirToGlobal(start.Speed);
  if (MathFp::maxabscomponent(speed) <= Fp::Zero) return;
  // The buff's ratio counts for actions of the actor's own will, not for passive states.
  if (actor->BuffMgr && !ActorDefine::IsPassiveState(logic.ActionType)) {
    const Fp2 ratio = actor->BuffMgr->BuffAttr.ActiveDeltaMoveRatio;
    // Under a constant deceleration the distance grows with the square of the speed. A ratio of 4
    // therefore doubles the speed, which makes the way four times as long.
    if (ratio.x != Fp::One) speed.x *= MathFp::sqrt(ratio.x);
    if (ratio.y != Fp::One) speed.y *= MathFp::sqrt(ratio.y);
  }
  position.AddVelocity(speed);
}

void ActionLogicRunner::RunMotionsAndSpeeds(GameActionLogic& logic) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  ActorPosition& position = *actor->ActorPosition;
  // Cleared in each step, so an override ends when its range does.
  Owner->Attr.OverridePhysics = nullptr;
  for (const Ref<ActionOverridePhysics>& item : logic.OverridePhysics) {
    if (!IsInRange(*item)) continue;
    Owner->Attr.OverridePhysics = item;
    break;
  }
  for (const Ref<SpeedChangeData>& item : logic.SpeedChanges) {
    if (!IsDue(*item)) continue;
    // Read anew for each item, because the one before may have changed it; items due in the same
    // step build on each other.
    const Fp2 velocity = position.CurPhysicsVelocity();
    AddVelocityIfAny(position, velocity * item->SpeedMultiply - velocity);
    const Fp factor = ActorUtil::GetActorAddSpeedByDirType(actor, item->SpeedAddType);
    position.AddVelocity({item->SpeedAdd.x * factor, item->SpeedAdd.y});
  }
  for (const Ref<AddMotionDataWithTime>& item : logic.AddMotions) {
    if (IsDue(*item) && Check(item->ConditionGroup).Passed) actor->MotionMgr->CreateMotion(item->Motion);
  }
  // Stops run after the motions above were created, so they can meet those as well.
  RunMotionStops(logic, Event::None);
  // Turns come before free moves, whose limits depend on the face.
  for (const Ref<ActionTurn>& item : logic.TurnList) {
    if (IsDue(*item) && Check(item->ConditionGroup).Passed) RunTurn(*item);
  }
  // A locked actor skips the free moves together with their conditions, and with them the turning
  // by AutoFace.
  const bool isLocked = actor->BuffMgr && (actor->BuffMgr->BuffAttr.LockInputMove || actor->BuffMgr->BuffAttr.Stun);
  for (const Ref<FreeMoveData>& item : logic.FreeMoves) {
    if (!isLocked && IsInRange(*item) && Check(item->ConditionGroup).Passed) RunFreeMove(*item);
  }
  for (const Ref<ActionBlockMove>& item : logic.OthersBlockMove) {
    if (IsInRange(*item)) RunBlockMove(*item);
  }
  // A buff can block as well, without any range, and does so even if an item has already pushed
  // the actor.
  if (actor->BuffMgr && actor->BuffMgr->BuffAttr.BlockMove) RunBlockMove(*actor->BuffMgr->BuffAttr.BlockMove);
}

void ActionLogicRunner::RunMotionStops(GameActionLogic& logic, Event event) {
  for (const Ref<StopMotionByTag>& item : logic.StopMotions) {
    if (!IsDueAt(event, *item->TimeConfig, *item) || !Check(item->ConditionGroup).Passed) continue;
    ActorBase()->MotionMgr->StopByTag(item->MotionTag);
  }
}

void ActionLogicRunner::RunTurn(const ActionTurn& item) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  const Ptr<zarn::ActorBase> target = actor->TargetMgr ? actor->TargetMgr->GetDefaultTarget() : nullptr;
  // An x equal to the actor's own counts as left.
  const auto sideOf = [&](Fp x) { return x > actor->PositionFp().x ? Fp(1) : Fp(-1); };
  Fp face = actor->DirFp();
  switch (item.TurnType) {
    case ActionTurnType::CurFace: break;
    case ActionTurnType::ToTarget:
      // Without a target the actor keeps its face, even with Invert.
      if (!target) return;
      face = sideOf(target->PositionFp().x);
      break;
    case ActionTurnType::TargetDir:
      if (!target) return;
      face = target->DirFp();
      break;
    case ActionTurnType::ToBounds: face = sideOf(BattleBase::Cur->CurBounds.center().x); break;
    case ActionTurnType::ToRight: face = 1; break;
  }
  if (item.Invert) face = -face;
  if (MathFp::abs(face - actor->DirFp()) > LeastTurn) actor->SetDirFp(face);
}

void ActionLogicRunner::RunFreeMove(const FreeMoveData& item) {
  const Ptr<zarn::ActorBase> actor = ActorBase();
  // An actor without an input of its own follows that of its root caster.
  const Ptr<IInput> input = actor->Input ? actor->Input.Get() : actor->RootCaster()->Input.Get();
  if (!input) return;
  Fp2 direction;
  const bool isMoving = input->GetMoveDir(direction);
  // Comes before the check of Scale, so an item that doesn't move can still turn.
  if (item.AutoFace && isMoving) {
    const Fp side = item.Invert ? -direction.x : direction.x;
    if (MathFp::abs(side) > LeastTurn) actor->SetDirFp(MathFp::sign(side));
  }
  if (MathFp::maxabscomponent(item.Scale) <= Fp::Zero) return;

  if (isMoving) {
    // Above zero when the input points where the actor looks: with face -1 and input -1 it is 1.
    // The face is the one that AutoFace may just have set.
    const Fp ahead = direction.x * MathFp::sign(actor->DirFp());
    // Limits take away the x part only; y stays.
    if (item.MoveLimit == ActorFreeMoveLimitType::OnlyFront && ahead < Fp::Zero) direction.x = Fp::Zero;
    if (item.MoveLimit == ActorFreeMoveLimitType::OnlyBack && ahead > Fp::Zero) direction.x = Fp::Zero;
  } else {
    direction = {item.UseFaceIfNoInput ? actor->DirFp() : Fp::Zero, Fp::Zero};
  }
  // Speed is taken over the length of this step, not over a fixed frame time.
  Owner->DeltaMoveByInput(direction, item.Scale * Fp2(actor->Attr->FinalAttr.MoveSpeed),
                          m_currentTimeSt.EndTime - m_currentTimeSt.StartTime);
}

void ActionLogicRunner::RunBlockMove(const ActionBlockMove& item) {
  if (!BattleBase::Cur) return;
  const Ptr<zarn::ActorBase> actor = ActorBase();
  for (const Ref<zarn::ActorBase>& other : BattleBase::Cur->PlayerObjMgr->ActorList) {
    if (other == actor || other->Attr->GetResistance(ActorAttrResistance::NoInterCollision)) continue;
    if (!BattleDefine::CheckTargetFactionFilter(actor, other, item.Faction)) continue;
    if (!actor->GlobalSceneColliderRect().Overlaps(other->GlobalSceneColliderRect())) continue;
    const Fp push = PushOut(*actor, *other, item.BlockDir);
    // The first overlapping actor that passes the filters settles the matter, even when it asks
    // for no push; later ones in the list aren't looked at.
    if (push == Fp::Zero) return;
    actor->ActorPosition->AddMove({push, Fp::Zero});
    if (ActorPosition::ActorPositionUseLogger && actor->Logger) {
      actor->Logger->LogMove(Format("AddMove:procActorBlockMove={0}", push));
    }
    return;
  }
}

}  // namespace zarn
