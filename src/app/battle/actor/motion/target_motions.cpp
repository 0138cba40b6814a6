#include "app/battle/actor/motion/target_motions.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "fixed/fp_extra.h"

namespace zarn {
namespace {

Fp Value(ActionLogicParamFloat param) { return param.Evaluate(); }

Fp2 TargetOffset(const AddMotionData& data) {
  return {Value(data.TrackTargetOffsetX), Value(data.TrackTargetOffsetY)};
}

Fp2 CasterOffset(const AddMotionData& data) {
  return {Value(data.TrackCasterOffsetX), Value(data.TrackCasterOffsetY)};
}

Ptr<ActorBase> TargetOf(const ActorBase& actor, const AddMotionData& data) {
  if (!actor.TargetMgr) return {};
  return data.TargetKey.empty() ? actor.TargetMgr->GetDefaultTarget() : actor.TargetMgr->GetTarget(data.TargetKey);
}

Fp2 OnAxes(Fp2 move, MotionEnableAxis axes) {
  return {Has(axes, MotionEnableAxis::X) ? move.x : Fp::Zero, Has(axes, MotionEnableAxis::Y) ? move.y : Fp::Zero};
}

// At most that far towards the end of `way`.
Fp2 Limited(Fp2 way, Fp most) {
  const Fp length = MathFp::length(way);
  return length <= most ? way : way * Fp2(most / length);
}

// The curve that is at `mid` after half of its time.
void FitParabola(ParabolaMotion& motion, Fp2 end, Fp2 midOffset) {
  motion.m_end = end;
  motion.m_mid = (motion.m_start + end) * Fp2(Fp::Point5) + midOffset;
  motion.m_formuA = (motion.m_start + end - motion.m_mid * Fp2(2)) * Fp2(2);
  motion.m_formuB = end - motion.m_start - motion.m_formuA;
  motion.m_formuC = motion.m_lastPos = motion.m_start;
}

Fp2 MidOffset(const AddMotionData& data, const ActorBase& actor) {
  return {Value(data.MidOffsetX) * actor.DirFp(), Value(data.MidOffsetY)};
}

void InitTracking(TrackingMotion& motion, const ActorBase& actor, const AddMotionData& data) {
  motion.m_durationSec = Value(data.DurationEx);
  motion.m_maxSpeed = Value(data.MaxSpeedEx);
  motion.m_accelerate = Value(data.TrackAccelerateEx);
  motion.m_TargetBindPos = data.TrackTargetBindPos;
  motion.m_TargetOffset = TargetOffset(data);
  motion.m_TrackDurEx = Value(data.TrackDurEx);
  motion.m_arriveDist = Value(data.TrackArriveDistanceEx);
  motion.m_NoTargetEndAction = data.NoTargetEndAction;
  motion.m_EndOnArrive = data.EndMotionOnTrackArrived;
  motion.m_trackAxis = data.TrackAxis;
  motion.m_targetCached = TargetOf(actor, data);
  // Without a target, to a place in front.
  motion.m_targetPosCached =
      actor.PositionFp() + Fp2(Value(data.NoTargetDistEx) * actor.DirFp(), Value(data.NoTargetDistYEx));
}

}  // namespace

void ParabolaMotion::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  const Fp2 position = getPosByTimeR(Advance(deltaTime, m_durationSec).to);
  deltaMove += position - std::exchange(m_lastPos, position);
}

Fp2 ParabolaMotion::getPosByTimeR(Fp tr) const { return (m_formuA * Fp2(tr) + m_formuB) * Fp2(tr) + m_formuC; }

void ActorMotion_ParabFix::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  const ActorBase& actor = *owner->Owner;
  m_durationSec = Value(motionData.DurationEx);
  m_start = actor.PositionFp();
  const Fp dir = motionData.IsGlobalDelta ? Fp::One : actor.DirFp();
  FitParabola(*this, m_start + Fp2(Value(motionData.DeltaX) * dir, Value(motionData.DeltaY)),
              MidOffset(motionData, actor));
}

void ActorMotion_ParabTarget::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  const ActorBase& actor = *owner->Owner;
  m_durationSec = Value(motionData.DurationEx);
  m_start = actor.PositionFp();
  const Ptr<ActorBase> target = TargetOf(actor, motionData);
  Fp2 way{Value(motionData.NoTargetDistEx) * actor.DirFp(), Value(motionData.NoTargetDistYEx)};
  if (target) way = GetTargetPosByOffset(target, motionData.TrackTargetBindPos, {}, TargetOffset(motionData)) - m_start;
  const Fp distance = MathFp::clamp(MathFp::abs(way.x), Value(motionData.MinDistEx), Value(motionData.MaxDistEx));
  way.x = way.x < Fp::Zero ? -distance : distance;
  FitParabola(*this, m_start + way, MidOffset(motionData, actor));
}

void ActorMotion_ParabFree::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  m_durationSec = Value(motionData.DurationEx);
  m_gravity = motionData.Gravity;
  m_damp = motionData.Damp;
  m_speed = {Value(motionData.StartSpeedX) * owner->Owner->DirFp(), Value(motionData.StartSpeedY)};
}

void ActorMotion_ParabFree::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  Advance(deltaTime, m_durationSec);
  _UpdateSpeed(deltaTime);
  deltaMove += m_speed * Fp2(deltaTime);
}

void ActorMotion_ParabFree::_UpdateSpeed(Fp dT) {
  m_speed = m_speed * Fp2(MathFp::max(Fp::Zero, Fp::One - m_damp * dT));
  m_speed.y -= m_gravity * dT;
}

void ActorMotion_TeleportToTarget::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  m_durationSec = Value(motionData.DurationEx);
  const Ptr<ActorBase> target = TargetOf(*owner->Owner, motionData);
  if (!target) return;
  owner->Owner->SetPositionFp(GetTargetPosByOffset(target, motionData.TrackTargetBindPos, CasterOffset(motionData),
                                                   TargetOffset(motionData)));
}

void ActorMotion_TeleportToTarget::TickFrame(Fp deltaTime, Fp2&) { Advance(deltaTime, m_durationSec); }

void ActorMotion_FollowTarget::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  m_durationSec = Value(motionData.DurationEx);
  m_PositionDamp = Value(motionData.FollowPositionDampEx);
  m_CasterOffset = CasterOffset(motionData);
  m_TrackTargetBindPos = motionData.TrackTargetBindPos;
  m_TargetOffset = TargetOffset(motionData);
  m_lastVelocity = {};
  m_maxSpeed = Value(motionData.MaxSpeedEx);
  m_targetCached = TargetOf(*owner->Owner, motionData);
  m_trackAxis = motionData.TrackAxis;
}

void ActorMotion_FollowTarget::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  Advance(deltaTime, m_durationSec);
  if (!m_targetCached) return;
  const Fp2 from = Owner->Owner->PositionFp();
  const Fp2 to = GetTargetPosByOffset(m_targetCached, m_TrackTargetBindPos, m_CasterOffset, m_TargetOffset);
  const auto damped = [&](Fp at, Fp wish, Fp& velocity) {
    return MathFpExtra::SmoothDampFp(at, wish, velocity, m_PositionDamp, m_maxSpeed, deltaTime) - at;
  };
  const Fp x = damped(from.x, to.x, m_lastVelocity.x);
  const Fp y = damped(from.y, to.y, m_lastVelocity.y);
  deltaMove += OnAxes({x, y}, m_trackAxis);
}

void ActorMotion_FollowTarget::OnRecycle() {
  ActorMotion::OnRecycle();
  m_targetCached = nullptr;
}

void ActorMotion_FollowTargetSimple::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  m_durationSec = Value(motionData.DurationEx);
  m_CasterOffset = CasterOffset(motionData);
  m_TrackTargetBindPos = motionData.TrackTargetBindPos;
  m_TargetOffset = TargetOffset(motionData);
  m_targetCached = TargetOf(*owner->Owner, motionData);
  m_trackAxis = motionData.TrackAxis;
}

void ActorMotion_FollowTargetSimple::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  Advance(deltaTime, m_durationSec);
  if (!m_targetCached) return;
  const Fp2 to = GetTargetPosByOffset(m_targetCached, m_TrackTargetBindPos, m_CasterOffset, m_TargetOffset);
  deltaMove += OnAxes(to - Owner->Owner->PositionFp(), m_trackAxis);
}

void ActorMotion_FollowTargetSimple::OnRecycle() {
  ActorMotion::OnRecycle();
  m_targetCached = nullptr;
}

void TrackingMotion::OnRecycle() {
  ActorMotion::OnRecycle();
  m_targetCached = nullptr;
}

// False when there is nobody to head for. After the time of tracking it heads for the last place.
bool TrackingMotion::refreshTargPos() {
  if (!m_targetCached) return false;
  if (Time <= m_TrackDurEx) m_targetPosCached = GetTargetPosByOffset(m_targetCached, m_TargetBindPos, {}, m_TargetOffset);
  return true;
}

void ActorMotion_TrackTarget::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  InitTracking(*this, *owner->Owner, motionData);
  m_speed = Value(motionData.TrackInitSpeedEx);
}

void ActorMotion_TrackTarget::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  Advance(deltaTime, m_durationSec);
  if (!refreshTargPos() && m_NoTargetEndAction) Ended = true;
  m_speed = MathFp::min(m_speed + m_accelerate * deltaTime, m_maxSpeed);
  const Fp2 way = OnAxes(m_targetPosCached - Owner->Owner->PositionFp(), m_trackAxis);
  if (m_EndOnArrive && m_arriveDist > Fp::Zero && MathFp::length(way) <= m_arriveDist) Ended = true;
  deltaMove += Limited(way, m_speed * deltaTime);
}

void ActorMotion_TrackWithMomentum::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  InitTracking(*this, *owner->Owner, motionData);
  m_startSpeed = Value(motionData.TrackInitSpeedEx);
  velocity = {m_startSpeed * owner->Owner->DirFp(), 0};
}

// It can't turn at once, so it may fly past.
void ActorMotion_TrackWithMomentum::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  Advance(deltaTime, m_durationSec);
  if (!refreshTargPos() && m_NoTargetEndAction) Ended = true;
  const Fp2 way = OnAxes(m_targetPosCached - Owner->Owner->PositionFp(), m_trackAxis);
  if (m_EndOnArrive && m_arriveDist > Fp::Zero && MathFp::length(way) <= m_arriveDist) Ended = true;
  velocity = Limited(velocity + MathFp::normalizesafe(way) * Fp2(m_accelerate * deltaTime), m_maxSpeed);
  deltaMove += velocity * Fp2(deltaTime);
}

}  // namespace zarn
