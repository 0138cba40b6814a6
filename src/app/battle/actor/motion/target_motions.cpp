/*
 * Moves an actor along a parabola, in free flight, or to, beside or towards its default target.
 * TargetOf supplies that target and may return null, which the callers handle by a fallback point
 * or by skipping the frame. InitWithParams has to come first, since it sets the path, speeds and
 * offsets that TickFrame uses. Parabolas, free flight, following and plain tracking answer through
 * deltaMove, whereas the teleport and the tracking with momentum act on ActorPosition directly.
 */
#include "app/battle/actor/motion/target_motions.h"

#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/motion/trace_motion.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "fixed/fp_extra.h"

namespace zarn {
namespace {

Ptr<ActorBase> TargetOf(ActorBase& actor) { return actor.TargetMgr->GetDefaultTarget(); }

void SnapToGround(Fp2& point, const AddMotionData& data) {
  if (!data.UseTargetGroundOffset) return;
  const int32_t layers = ActorDefine::CollisionFilterToLayerMask(data.TargetGroundCollisionFilter);
  // The offset is added only when ground was found, so a point above nothing is not shifted by it.
  if (BattleUtils::SnapToGround(point, 100, layers)) point.y += data.TargetGroundOffset;
}

// A component whose axis is not enabled becomes zero: (3, 4) with X alone gives (3, 0).
Fp2 AlongAxes(Fp2 way, MotionEnableAxis axes) {
  return {Has(axes, MotionEnableAxis::X) ? way.x : Fp::Zero, Has(axes, MotionEnableAxis::Y) ? way.y : Fp::Zero};
}

}  // namespace

// ---- Parabolas

void ParabolaMotion::SetPath(Fp2 start, Fp2 end, Fp2 midOffset) {
  // m_lastPos has to begin at the start, or the first frame would add the gap between the two to
  // its move.
  m_start = m_lastPos = start;
  m_end = end;
  // The point at half the duration: halfway between the ends, shifted by midOffset.
  m_mid = (start + end) * Fp2(Fp::Point5) + midOffset;
  // Solves for a curve that is at m_start for 0, at m_mid for 0.5 and at m_end for 1. With heights
  // 0, 3 and 0, A is -12, B is 12 and C is 0, and at 0.5 that gives -3 + 6 = 3.
  m_formuA = (m_end * Fp2(2) + m_start * Fp2(2)) - m_mid * Fp2(4);
  m_formuB = (m_mid * Fp2(4) - m_end) - m_start * Fp2(3);
  m_formuC = m_start;
}

Fp2 ParabolaMotion::getPosByTimeR(Fp tr) const {
  FSP_TRACK(2781, tr);
  return (m_formuA * Fp2(tr * tr) + m_formuB * Fp2(tr)) + m_formuC;
}

// The last frame goes on beyond the end, as far as it lasts.
void ParabolaMotion::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2782, deltaTime);
  Time += deltaTime;
  // The part is not held at 1: for the heights 0, 3 and 0, a part of 1.1 gives -1.32. Without a
  // positive duration there is nothing to divide by, so the first frame goes straight to the end.
  const Fp2 position = m_durationSec > Fp::Zero ? getPosByTimeR(Time / m_durationSec) : m_end;
  // Measured from the last point of the path and not from the actor, so what else moves the actor
  // is kept.
  deltaMove = position - m_lastPos;
  m_lastPos = position;
  if (Time >= m_durationSec) Ended = true;
}

void ActorMotion_ParabFix::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2783, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  m_durationSec = motionData->DurationEx.Evaluate();
  ActorBase& actor = Actor();
  const Fp2 delta{motionData->DeltaX.Evaluate(), motionData->DeltaY.Evaluate()};
  const Fp2 midOffset{motionData->MidOffsetX.Evaluate(), motionData->MidOffsetY.Evaluate()};
  const bool isGlobal = motionData->IsGlobalDelta;
  Fp2 end = isGlobal ? actor.PositionFp() + delta : actor.TransformPointToGlobal(delta);
  // Has to come before SetPath, which derives both the middle and the coefficients from the end.
  SnapToGround(end, *motionData);
  SetPath(actor.PositionFp(), end, isGlobal ? midOffset : actor.TransformDirToGlobal(midOffset));
}

// Picks the end once, from where the target is now, so a target that moves on later is not
// followed. The way is first cut to the greatest distance, then brought to the least one forwards,
// and its end is put on the ground last.
void ActorMotion_ParabTarget::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2784, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  AddMotionData& data = *motionData;
  ActorBase& actor = Actor();
  const Fp2 start = actor.PositionFp();
  const Fp face = actor.DirFp();
  Fp2 way;
  if (const Ptr<ActorBase> target = TargetOf(actor)) {
    const Fp2 byCaster{data.TrackCasterOffsetX.Evaluate(), data.TrackCasterOffsetY.Evaluate()};
    const Fp2 byTarget{data.TrackTargetOffsetX.Evaluate(), data.TrackTargetOffsetY.Evaluate()};
    way = GetTargetPosByOffset(target, data.TrackTargetBindPos, byCaster, byTarget) - start;
  } else {
    // The limits on distance and direction below hold for this fallback too.
    way = actor.TransformPointToGlobal({data.NoTargetDistEx.Evaluate(), data.NoTargetDistYEx.Evaluate()}) - start;
  }
  // Only a way that is too long is scaled, which keeps its direction: (6, 8) with a maximum of 5
  // becomes (3, 4). A way of length zero needs no scaling under a maximum of zero or more, so it
  // is not divided by.
  const Fp length = MathFp::length(way), most = MathFp::min(length, data.MaxDistEx.Evaluate());
  if (most != length) way = way * Fp2(most / length);
  const Fp least = data.MinDistEx.Evaluate();
  // The least distance counts along x and in the direction faced. Facing right with a least of 4,
  // an x of 3 or of -3 both become 4, so a target behind does not turn the jump round. This comes
  // after the cut, so the way may again be longer than the maximum.
  way.x = face > Fp::Zero ? MathFp::max(way.x, least) : MathFp::min(way.x, -least);
  // A negative facing mirrors the x offset, while the height stays.
  const Fp2 midOffset{data.MidOffsetX.Evaluate() * face, data.MidOffsetY.Evaluate()};
  Fp2 end = start + way;
  SnapToGround(end, data);
  SetPath(start, end, midOffset);
  m_durationSec = data.DurationEx.Evaluate();
}

// ---- Free flight. The pull is added with its sign: one that goes down is negative.

void ActorMotion_ParabFree::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2785, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  m_gravity = motionData->Gravity;
  m_damp = motionData->Damp;
  m_durationSec = motionData->DurationEx.Evaluate();
  // Turned to global axes once at the start, so a later turn of the actor does not bend the
  // flight, and gravity acts on the global y.
  m_speed = Actor().TransformDirToGlobal({motionData->StartSpeedX.Evaluate(), motionData->StartSpeedY.Evaluate()});
}

void ActorMotion_ParabFree::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2786, deltaTime);
  // The result is not used, so the frame in which the time runs out still moves for its full
  // deltaTime.
  RunTo(m_durationSec, deltaTime);
  if (m_durationSec < Fp::Zero) return;
  // Moves at the speed from before the update. With a y speed of 10, a gravity of -20 and a frame
  // of 0.1, it moves by 1, and the next frame starts from a speed of 8.
  deltaMove = m_speed * Fp2(deltaTime);
  _UpdateSpeed(deltaTime);
}

void ActorMotion_ParabFree::_UpdateSpeed(Fp dT) {
  FSP_TRACK(2787, dT);
  m_speed.y += dT * m_gravity;
  // Damping comes after gravity and so also takes its share of what gravity just added: 8 with a
  // damp of 0.5 over 0.1 becomes 7.6.
  if (m_damp != Fp::Zero) m_speed = m_speed * Fp2(Fp::One - dT * m_damp);
}

// ---- To the target at once

void ActorMotion_TeleportToTarget::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2788, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  AddMotionData& data = *motionData;
  m_durationSec = data.DurationEx.Evaluate();
  ActorBase& actor = Actor();
  Fp2 goal;
  if (const Ptr<ActorBase> target = TargetOf(actor)) {
    goal = target->PositionFp();
    // Snapped before the offset is added, so the offset counts from the ground and the final goal
    // is not snapped again.
    SnapToGround(goal, data);
    // The offset follows the direction of the actor, not that of the target.
    goal += actor.TransformDirToGlobal({data.DeltaX.Evaluate(), data.DeltaY.Evaluate()});
  } else {
    goal = actor.TransformPointToGlobal({data.NoTargetDistEx.Evaluate(), data.NoTargetDistYEx.Evaluate()});
  }
  // The jump happens here at the start and not in TickFrame. AddMove is given a displacement,
  // hence the subtraction.
  actor.ActorPosition->AddMove(goal - actor.PositionFp());
}

// Then it only lasts.
void ActorMotion_TeleportToTarget::TickFrame(Fp deltaTime, Fp2&) {
  FSP_TRACK(2789, deltaTime);
  Time += deltaTime;
  Ended = Time >= m_durationSec;
}

// ---- Along with the target

void FollowMotion::Read(AddMotionData& data) {
  m_CasterOffset = {data.TrackCasterOffsetX.Evaluate(), data.TrackCasterOffsetY.Evaluate()};
  m_TargetOffset = {data.TrackTargetOffsetX.Evaluate(), data.TrackTargetOffsetY.Evaluate()};
  m_TrackTargetBindPos = data.TrackTargetBindPos;
  m_trackAxis = data.TrackAxis;
  // A motion used again must look for its own target and not go on with the one from its last run.
  m_targetCached = nullptr;
}

bool FollowMotion::FindGoal(Fp deltaTime, Fp2& goal) {
  Time += deltaTime;
  // Looks for a target only while it has none, so a target once found is kept even if the default
  // target changes.
  if (!m_targetCached) m_targetCached = TargetOf(Actor());
  if (!m_targetCached) return false;
  goal = GetTargetPosByOffset(m_targetCached, m_TrackTargetBindPos, m_CasterOffset, m_TargetOffset);
  // The goal is still valid in the frame that ends the motion, so the caller makes its last move.
  if (Time >= m_durationSec) Ended = true;
  return true;
}

void FollowMotion::OnRecycle() {
  ActorMotion::OnRecycle();
  m_targetCached = nullptr;
}

void ActorMotion_FollowTarget::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2790, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  AddMotionData& data = *motionData;
  m_durationSec = data.DurationEx.Evaluate();
  m_PositionDamp = data.FollowPositionDampEx.Evaluate();
  Read(data);
  // The damping builds on this velocity from frame to frame, so a rest from an earlier run would
  // give a wrong start.
  m_lastVelocity = {};
  m_maxSpeed = data.MaxSpeedEx.Evaluate();
}

void ActorMotion_FollowTarget::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2791, deltaTime);
  Fp2 goal;
  if (!FindGoal(deltaTime, goal)) return;
  const Fp2 from = Actor().PositionFp();
  // Returns the step and not the new place, and updates the velocity passed in. Each axis is
  // damped by itself, so m_maxSpeed is applied per axis and not to the length of the move.
  const auto damped = [&](Fp at, Fp to, Fp& velocity) {
    return MathFpExtra::SmoothDampFp(at, to, velocity, m_PositionDamp, m_maxSpeed, deltaTime) - at;
  };
  // Both axes are damped before one may be dropped, so the velocity of an axis that is not enabled
  // is updated all the same.
  deltaMove = AlongAxes({damped(from.x, goal.x, m_lastVelocity.x), damped(from.y, goal.y, m_lastVelocity.y)}, m_trackAxis);
}

void ActorMotion_FollowTarget::OnRecycle() {
  FSP_TRACK(2792);
  FollowMotion::OnRecycle();
}

void ActorMotion_FollowTargetSimple::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2793, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  m_durationSec = motionData->DurationEx.Evaluate();
  Read(*motionData);
}

void ActorMotion_FollowTargetSimple::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2794, deltaTime);
  Fp2 goal;
  // Covers the whole gap in one frame with no limit on speed: from (1, 0) to a goal at (4, 2)
  // along X alone it moves (3, 0).
  if (FindGoal(deltaTime, goal)) deltaMove = AlongAxes(goal - Actor().PositionFp(), m_trackAxis);
}

void ActorMotion_FollowTargetSimple::OnRecycle() {
  FSP_TRACK(2795);
  FollowMotion::OnRecycle();
}

// ---- Towards the target

void TrackingMotion::StartTracking(Ptr<ActorMotionMgr> owner, AddMotionData& data, Fp& startSpeed) {
  ActorMotion::InitWithParams(owner, &data);
  m_durationSec = data.DurationEx.Evaluate();
  m_TargetBindPos = data.TrackTargetBindPos;
  m_TargetOffset = {data.TrackTargetOffsetX.Evaluate(), data.TrackTargetOffsetY.Evaluate()};
  // Goes into the caller's own field, since one kind of tracking changes its speed as it runs and
  // the other needs it just once.
  startSpeed = data.TrackInitSpeedEx.Evaluate();
  m_maxSpeed = data.MaxSpeedEx.Evaluate();
  m_accelerate = data.TrackAccelerateEx.Evaluate();
  m_TrackDurEx = data.TrackDurEx.Evaluate();
  m_NoTargetEndAction = data.NoTargetEndAction;
  m_EndOnArrive = data.EndMotionOnTrackArrived;
  m_trackAxis = data.TrackAxis;
  m_arriveDist = data.TrackArriveDistanceEx.Evaluate();
  m_targetCached = TargetOf(Actor());
  // refreshTargPos reads m_TrackDurEx, m_TargetBindPos and m_TargetOffset, so these have to be set
  // above. Without a target the point lies 100 along the actor's own x axis, which leaves a
  // direction to go in.
  if (m_targetCached) refreshTargPos();
  else m_targetPosCached = Actor().TransformPointToGlobal({100, 0});
}

// Tells whether there is a point to head for. Up to and including m_TrackDurEx the target is
// looked up anew, so a change of the default target is followed; after that IsPointKept decides.
// When it returns false the last point stays in m_targetPosCached, and callers that do not end go
// on towards it.
bool TrackingMotion::refreshTargPos() {
  FSP_TRACK(2796);
  if (Time > m_TrackDurEx) return IsPointKept();
  m_targetCached = TargetOf(Actor());
  if (!m_targetCached) return false;
  // The offset turns with the target, not with the actor.
  m_targetPosCached =
      m_targetCached->GetGlobalPosByBindPosType(m_TargetBindPos) + m_targetCached->TransformDirToGlobal(m_TargetOffset);
  return true;
}

Fp2 TrackingMotion::Way() const { return m_targetPosCached - Actor().PositionFp(); }

bool TrackingMotion::HasArrived(Fp2 way) const {
  // Compares the larger component, so the reach is a square and not a circle: with a distance of
  // 3, a way of (3, 3) has arrived though it is about 4.24 long.
  return m_EndOnArrive && m_arriveDist > Fp::Zero && MathFp::maxabscomponent(way) <= m_arriveDist;
}

void TrackingMotion::OnRecycle() {
  FSP_TRACK(2797);
  ActorMotion::OnRecycle();
  m_targetCached = nullptr;
}

void ActorMotion_TrackTarget::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2798, owner, motionData);
  StartTracking(owner, *motionData, m_speed);
}

void ActorMotion_TrackTarget::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2799, deltaTime);
  // The result is not used, so the frame in which the time runs out still makes its move.
  RunTo(m_durationSec, deltaTime);
  if (m_durationSec < Fp::Zero) return;
  if (!refreshTargPos() && m_NoTargetEndAction) {
    Ended = true;
    return;
  }
  // The speed rises before the step is taken and stops at the maximum: 4 with an acceleration of
  // 10 over 0.1 would be 5, but a maximum of 4.5 holds it there.
  m_speed = MathFp::min(m_speed + deltaTime * m_accelerate, m_maxSpeed);
  const Fp step = m_speed * deltaTime;
  const Fp2 way = AlongAxes(Way(), m_trackAxis);
  // There is no return here, so the frame of arrival still moves.
  if (HasArrived(way)) Ended = true;
  // Goes exactly to the point when the step reaches that far on the larger component, since a full
  // step could pass it and swing back.
  if (MathFp::maxabscomponent(way) <= step) {
    deltaMove = way;
    if (m_EndOnArrive) Ended = true;
  } else if (way != Fp2::zero) {  // a negative speed leads away from the point
    // Scales the way to the length of the step: (3, 4) with a step of 1 gives (0.6, 0.8). The
    // check for zero above matters for a negative step, with which even an empty way gets here.
    deltaMove = way / Fp2(MathFp::length(way)) * Fp2(step);
  }
}

void ActorMotion_TrackWithMomentum::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2800, owner, motionData);
  StartTracking(owner, *motionData, m_startSpeed);
  if (m_startSpeed != Fp::Zero) {
    // The start speed is given once, as a push towards the point.
    Actor().ActorPosition->AddVelocity(MathFp::normalizesafe(Way()) * Fp2(m_startSpeed));
  }
}

// It never moves the actor itself, but changes its velocity.
void ActorMotion_TrackWithMomentum::TickFrame(Fp deltaTime, Fp2&) {
  FSP_TRACK(2801, deltaTime);
  if (RunTo(m_durationSec, deltaTime)) return;
  // Once the time to look for the target is over, refreshTargPos returns false here as well, so
  // m_NoTargetEndAction then ends the motion even with a target present.
  if (!refreshTargPos() && m_NoTargetEndAction) {
    Ended = true;
    return;
  }
  const Fp2 way = Way();
  if (HasArrived(way)) {
    Ended = true;
    return;
  }
  const Fp2 pull = AlongAxes(MathFp::normalizesafe(way), m_trackAxis) * Fp2(m_accelerate) * Fp2(deltaTime);
  ActorPosition& position = *Actor().ActorPosition;
  Fp2 velocity = position.m_gravitySpeed + pull;
  const Fp square = MathFp::dot(velocity, velocity);
  // Shortens the velocity but keeps its direction: (3, 4) under a maximum of 2.5 becomes (1.5, 2).
  // The root is needed only past the limit, where the square is above zero and can be divided by.
  if (square > m_maxSpeed * m_maxSpeed) velocity = velocity * Fp2(m_maxSpeed / MathFp::sqrt(square));
  // Passes on just the change: from (3, 0) to (1.5, 2) that is (-1.5, 2). An actor that was
  // already too fast is slowed down in this way.
  position.AddVelocity(velocity - position.m_gravitySpeed);
}

}  // namespace zarn
