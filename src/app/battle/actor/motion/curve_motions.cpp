#include "app/battle/actor/motion/curve_motions.h"

#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/actor_base.h"
#include "fixed/fp_extra.h"
#include "math/physics/physics_utility.h"

namespace zarn {
namespace {

Fp Value(ActionLogicParamFloat param) { return param.Evaluate(); }

// What all motions around an origin have in common.
template <class M> void InitOrbit(M& motion, const ActorBase& actor, const AddMotionData& data) {
  motion.m_durationSec = Value(data.DurationEx);
  motion.m_origin = data.CurveOrigin;
  motion.m_curveDir = data.CurveDir;
  motion.m_TargetBindPos = data.TrackTargetBindPos;
  motion.m_StartTimeOffset = Value(data.StartTimeOffsetEx);
  motion.m_face = data.CurveDir == MotionCurveDirection::FaceDir ? actor.DirFp() : Fp::One;
  motion.m_originPosCached = actor.PositionFp();
}

Fp2 OnCircle(Fp part, Fp2 radii) {
  const Fp angle = part * Fp::Pi * 2;
  return {MathFp::cos(angle) * radii.x, MathFp::sin(angle) * radii.y};
}

}  // namespace

void ActorMotion_Curve::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  InitOrbit(*this, *owner->Owner, motionData);
  m_TrackDurEx = Value(motionData.TrackDurEx);
  m_XCurve = motionData.CurveXFp;
  m_YCurve = motionData.CurveYFp;
  m_LoopTimes = Value(motionData.CurveLoopEx);
  m_LastPos = m_originPosCached;
}

void ActorMotion_Curve::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  const Step step = Advance(deltaTime, m_durationSec);
  if (Time <= m_TrackDurEx) refreshOriginPos(m_origin, m_TargetBindPos, m_originPosCached);
  const Fp time = step.to == Fp::One ? Fp::One : MathFpExtra::Repeat(step.to * m_LoopTimes + m_StartTimeOffset, 1);
  const Fp x = m_XCurve ? m_XCurve->Evaluate(time) : Fp::Zero, y = m_YCurve ? m_YCurve->Evaluate(time) : Fp::Zero;
  const Fp2 position = m_originPosCached + Fp2(x * m_face, y);
  deltaMove += position - std::exchange(m_LastPos, position);
}

void ActorMotion_Curve::OnRecycle() {
  ActorMotion::OnRecycle();
  m_XCurve.reset();
  m_YCurve.reset();
}

void ActorMotion_CircleCurve::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  InitOrbit(*this, *owner->Owner, motionData);
  m_MoveDelta = {Value(motionData.DeltaX), Value(motionData.DeltaY)};
  m_TimePerLoopEx = MathFp::max(Value(motionData.TimePerLoopEx), Fp::Point01);
  m_LastPos = m_originPosCached + deltaByTime(Fp::Zero);
}

void ActorMotion_CircleCurve::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  Advance(deltaTime, m_durationSec);
  refreshOriginPos(m_origin, m_TargetBindPos, m_originPosCached);
  const Fp2 position = m_originPosCached + deltaByTime(Time);
  deltaMove += position - std::exchange(m_LastPos, position);
}

Fp2 ActorMotion_CircleCurve::deltaByTime(Fp time) const {
  const Fp2 offset = OnCircle((time + m_StartTimeOffset) / m_TimePerLoopEx, m_MoveDelta);
  return {offset.x * m_face, offset.y};
}

void ActorMotion_CircleCurveWithChangingRadius::InitWithParams(Ptr<ActorMotionMgr> owner,
                                                               const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  InitOrbit(*this, *owner->Owner, motionData);
  m_XCurve = motionData.CurveXFp;
  m_MoveDelta = {Value(motionData.DeltaX), Value(motionData.DeltaY)};
  m_TimePerLoopEx = MathFp::max(Value(motionData.TimePerLoopEx), Fp::Point01);
}

void ActorMotion_CircleCurveWithChangingRadius::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  const Fp2 before = deltaByTime(Time);
  Advance(deltaTime, m_durationSec);
  const Fp2 originBefore = m_originPosCached;
  refreshOriginPos(m_origin, m_TargetBindPos, m_originPosCached);
  deltaMove += m_originPosCached - originBefore + deltaByTime(Time) - before;
}

void ActorMotion_CircleCurveWithChangingRadius::OnRecycle() {
  ActorMotion::OnRecycle();
  m_XCurve.reset();
}

// The curve scales the radii over the duration.
Fp2 ActorMotion_CircleCurveWithChangingRadius::deltaByTime(Fp time) const {
  const Fp part = m_durationSec > Fp::Zero ? MathFp::min(time / m_durationSec, 1) : Fp::One;
  const Fp scale = m_XCurve ? m_XCurve->Evaluate(part) : Fp::One;
  const Fp2 offset = OnCircle((time + m_StartTimeOffset) / m_TimePerLoopEx, m_MoveDelta * Fp2(scale));
  return {offset.x * m_face, offset.y};
}

void ActorMotion_Crawl::InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData) {
  ActorMotion::InitWithParams(owner, motionData);
  m_durationSec = Value(motionData.DurationEx);
  m_speed = Value(motionData.StartSpeedX);
  m_roleBoxHalfSize = owner->Owner->SceneCollideSize.y * Fp::Point5;
  m_dir = {owner->Owner->DirFp(), 0};
  m_normal = {0, 1};
}

// Turns up at a wall, and around an edge where the surface ends.
void ActorMotion_Crawl::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  Advance(deltaTime, m_durationSec);
  const Fp2 center = Owner->Owner->PositionFp() + Fp2(0, m_roleBoxHalfSize);
  const Fp reach = m_roleBoxHalfSize + m_speed * deltaTime;
  if (PhysicsUtility::Raycast(center, m_dir, reach, m_layerMask)) {
    const Fp2 wall = -m_dir;
    m_dir = m_normal;
    m_normal = wall;
  } else if (!PhysicsUtility::Raycast(center, -m_normal, m_roleBoxHalfSize * 2, m_layerMask)) {
    const Fp2 ahead = m_dir;
    m_dir = -m_normal;
    m_normal = ahead;
  }
  deltaMove += m_dir * Fp2(m_speed * deltaTime);
}

}  // namespace zarn
