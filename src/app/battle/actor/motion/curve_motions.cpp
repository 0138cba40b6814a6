/*
 * Moves actors along curves, around ellipses and over surfaces. The first three motions turn their
 * clock into a goal, an offset from an origin that may follow somebody, and ask for the move that
 * leads there. Two of them measure that move from their previous goal, while the one with a
 * changing radius measures it from the actor's real position. The crawling motion has no path: it
 * casts rays each frame and carries its direction and surface normal over to the next.
 */
#include "app/battle/actor/motion/curve_motions.h"

#include <utility>

#include "app/battle/actor/motion/trace_motion.h"
#include "fixed/fp_extra.h"
#include "math/physics/physics_utility.h"

namespace zarn {
namespace {

// Reads the collider, so it may only be asked about a ray that has hit something.
bool IsAirWall(const RaycastHit2DWarp& hit) {
  return hit.collider->gameObject().layer == static_cast<int>(LayerHelper::ObjectLayer::AirWall);
}

}  // namespace

// ---- Along two curves. It begins wherever the actor stands, and makes the changes of the curves from there.

void ActorMotion_Curve::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2759, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  AddMotionData& data = *motionData;
  Read(data);
  m_TrackDurEx = data.TrackDurEx.Evaluate();
  m_XCurve = data.CurveXFp;
  m_YCurve = data.CurveYFp;
  m_LoopTimes = data.CurveLoopEx.Evaluate();
  m_StartTimeOffset = data.StartTimeOffsetEx.Evaluate();
  refreshOriginPos(m_origin, m_TargetBindPos, m_originPosCached);
  // Has to follow the refresh of the origin. Otherwise the first tick would add the whole distance
  // to a followed target to the change of the curve.
  m_LastPos = GoalAt(m_StartTimeOffset);
}

Fp2 ActorMotion_Curve::GoalAt(Fp curveTime) const {
  const auto at = [&](const std::optional<AnimationCurveFp>& curve) {
    // A missing curve counts as zero, so a motion may use one axis only.
    return curve ? curve->Evaluate(curveTime) : Fp::Zero;
  };
  return PlaceAt({at(m_XCurve), at(m_YCurve)});
}

void ActorMotion_Curve::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2760, deltaTime);
  if (RunTo(m_durationSec, deltaTime)) return;
  // After the tracking time the origin stays where it was last seen, and only the curves still
  // move the actor.
  if (Time <= m_TrackDurEx) refreshOriginPos(m_origin, m_TargetBindPos, m_originPosCached);
  // The curves are read from 0 to 1 whatever the duration: with 3 loops in 2 seconds, Time 1 gives
  // 1.5, which wraps to 0.5. The start offset is added after wrapping, so the time read may go
  // beyond 1.
  const Fp curveTime = MathFpExtra::Repeat((Time * m_LoopTimes) / m_durationSec, 1);
  const Fp2 goal = GoalAt(curveTime + m_StartTimeOffset);
  deltaMove = goal - std::exchange(m_LastPos, goal);
}

void ActorMotion_Curve::OnRecycle() {
  FSP_TRACK(2761);
  ActorMotion::OnRecycle();
  m_XCurve.reset();
  m_YCurve.reset();
}

// ---- Around an ellipse

void CircleMotion::Read(AddMotionData& data) {
  m_MoveDelta = {data.DeltaX.Evaluate(), data.DeltaY.Evaluate()};
  PlacedMotion::Read(data);
  m_TargetBindOffset = {data.TrackTargetOffsetX.Evaluate(), data.TrackTargetOffsetY.Evaluate()};
  m_TimePerLoopEx = data.TimePerLoopEx.Evaluate();
  m_StartTimeOffset = data.StartTimeOffsetEx.Evaluate();
}

bool CircleMotion::FindGoal(Fp deltaTime, Fp2& goal) {
  // Must be tested before deltaByTime, which divides by this time.
  if (m_TimePerLoopEx == Fp::Zero) Ended = true;  // there is no way to go round in no time
  if (Ended || RunTo(m_durationSec, deltaTime)) return false;
  refreshOriginPos(m_origin, m_TargetBindPos, m_originPosCached);
  goal = PlaceAt(deltaByTime(Time + m_StartTimeOffset));
  return true;
}

// DeltaX and DeltaY are the half axes. With 4 seconds per loop, time 0 gives (DeltaX, 0) and time
// 1, a quarter turn, gives (0, DeltaY). A negative loop time goes round the other way.
Fp2 CircleMotion::deltaByTime(Fp time) const {
  FSP_TRACK(2762, time);
  const Fp angle = (time / m_TimePerLoopEx) * (Fp::Pi * 2);
  return {MathFp::cos(angle) * m_MoveDelta.x, MathFp::sin(angle) * m_MoveDelta.y};
}

void ActorMotion_CircleCurve::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2763, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  Read(*motionData);
  // FindGoal will use zero as the centre, so m_LastPos has to begin there too. Otherwise the first
  // move would pull the actor over to the world's origin.
  if (m_origin == MotionCurveOrigin::GlobalOrigin) m_originPosCached = {};
  m_LastPos = m_originPosCached;
}

// The first frame leads from the centre out to the ellipse.
void ActorMotion_CircleCurve::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2764, deltaTime);
  Fp2 goal;
  if (FindGoal(deltaTime, goal)) deltaMove = goal - std::exchange(m_LastPos, goal);
}

// ---- Around an ellipse whose size follows a curve. Each frame makes up for what was in the way before.

void ActorMotion_CircleCurveWithChangingRadius::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2765, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  AddMotionData& data = *motionData;
  // Clears what an earlier run may have left. Without a curve the mean of these two, 1, keeps the
  // ellipse at its plain size.
  m_RadiusScaleRange = {1, 1};
  m_XCurveTime = 0;
  if (data.CurveXFp) {
    m_XCurve = data.CurveXFp;
    // Starts inside out, so that the first key sets both ends. Without keys it stays so, and
    // deltaByTime then ignores the curve.
    m_XCurveRange = {Fp::MaxValue, Fp::MinValue};
    Fp first = Fp::MaxValue, last = Fp::MinValue;
    for (const KeyFrameFp& key : m_XCurve->Keys()) {
      m_XCurveRange = {MathFp::min(m_XCurveRange.x, key.m_Value), MathFp::max(m_XCurveRange.y, key.m_Value)};
      first = MathFp::min(first, key.m_Time);
      last = MathFp::max(last, key.m_Time);
    }
    m_XCurveTime = MathFp::max(Fp::Zero, last - first);
    m_RadiusScaleRange = {data.MinDistEx.Evaluate(), data.MaxDistEx.Evaluate()};
  }
  Read(data);
  refreshOriginPos(m_origin, m_TargetBindPos, m_originPosCached);
  // Puts the actor on the centre at once, outside the moves that the manager collects.
  Actor().SetPositionFp(m_originPosCached);
}

void ActorMotion_CircleCurveWithChangingRadius::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2766, deltaTime);
  Fp2 goal;
  if (FindGoal(deltaTime, goal)) deltaMove = goal - Actor().PositionFp();
}

void ActorMotion_CircleCurveWithChangingRadius::OnRecycle() {
  FSP_TRACK(2767);
  ActorMotion::OnRecycle();
  m_XCurve.reset();
}

Fp2 ActorMotion_CircleCurveWithChangingRadius::deltaByTime(Fp time) const {
  FSP_TRACK(2768, time);
  const Fp2 offset = CircleMotion::deltaByTime(time);
  Fp scale = (m_RadiusScaleRange.x + m_RadiusScaleRange.y) / 2;
  // A flat curve, or one with a single key, would make a divisor zero. It gets the middle of the
  // scale range instead: 2 for 1 to 3.
  if (m_XCurve && m_XCurveRange.x < m_XCurveRange.y && m_XCurveTime > Fp::Zero) {
    // The offset shifts only the place on the ellipse, so it is taken out again here. The next
    // line keeps the remainder: 5 on a curve of length 2 becomes 1.
    Fp curveTime = time - m_StartTimeOffset;
    curveTime -= Fp(static_cast<int32_t>(curveTime / m_XCurveTime)) * m_XCurveTime;
    // Maps the range of the key values onto the scale range: 3 within 2 to 4 is half way, which
    // gives a scale of 2 between 1 and 3.
    const Fp part = (m_XCurve->Evaluate(curveTime) - m_XCurveRange.x) / (m_XCurveRange.y - m_XCurveRange.x);
    scale = m_RadiusScaleRange.x + part * (m_RadiusScaleRange.y - m_RadiusScaleRange.x);
  }
  return offset * Fp2(scale);
}

// ---- Along floors and walls, and around their edges

void ActorMotion_Crawl::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2769, owner, motionData);
  ActorMotion::InitWithParams(owner, motionData);
  const Fp2 velocity =
      Actor().TransformDirToGlobal({motionData->StartSpeedX.Evaluate(), motionData->StartSpeedY.Evaluate()});
  m_durationSec = motionData->DurationEx.Evaluate();
  m_roleBoxHalfSize = Actor().SceneCollideSize.x * Fp::Point5;
  // Must come before the division by the speed, which could be zero.
  Ended = MathFp::maxabscomponent(velocity) < Fp::Point01;
  if (Ended) return;
  m_speed = MathFp::length(velocity);
  m_dir = velocity / Fp2(m_speed);
  // Of the two perpendiculars it takes the one that does not point down: moving along (1, 0) or
  // (-1, 0) both give (0, 1). The crawl thus starts as if on a floor.
  m_normal = m_dir.x >= Fp::Zero ? Fp2(-m_dir.y, m_dir.x) : Fp2(m_dir.y, -m_dir.x);
}

void ActorMotion_Crawl::TickFrame(Fp deltaTime, Fp2& deltaMove) {
  FSP_TRACK(2770, deltaTime);
  if (Ended || RunTo(m_durationSec, deltaTime)) return;
  static constexpr Fp diagonal =  // 0.707, and 1.414
      Fp::FastAdd(Fp::FastAdd(Fp::FastAdd(Fp::Point5, Fp::Point2), Fp::Point005), Fp::Point002);
  static constexpr Fp reach = Fp::FastAdd(Fp::FastAdd(Fp::FastAdd(Fp::One, Fp::Point4), Fp::Point01), Fp::Point004);
  const auto along = [](Fp2 surface, Fp2 way) {
    const Fp2 tangent{surface.y, -surface.x};
    return MathFp::dot(tangent, way) < Fp::Zero ? -tangent : tangent;
  };

  // Copies, because m_normal is overwritten below before the old normal is used to choose the new
  // direction.
  const Fp2 position = Actor().PositionFp(), normal = m_normal, ahead = m_dir;
  const Fp step = deltaTime * m_speed;
  const Fp2 lifted = position + normal * Fp2(step);
  // On flat ground the ray lands exactly one step ahead: with a step of 0.1 it starts 0.1 above
  // the surface and meets it after 0.141, at 0.1 further on. The extra 0.3 of length still finds
  // ground that slopes away.
  const Fp2 probe = normal * Fp2(-diagonal) + ahead * Fp2(diagonal);  // forwards and down into the surface
  const Fp length = step * reach + Fp::Point3;
  const RaycastHit2DWarp below = PhysicsUtility::Raycast(lifted, probe, length, m_layerMask);
  if (below) {
    // Looks half a body width further, so that a wall stops the actor's front rather than its
    // centre. It counts only when it hits sooner.
    const RaycastHit2DWarp further =
        PhysicsUtility::Raycast(lifted + ahead * Fp2(m_roleBoxHalfSize), probe, length, m_layerMask);
    const RaycastHit2DWarp& nearest = further && further.distance < below.distance ? further : below;
    deltaMove = lifted + probe * Fp2(nearest.distance) - position;
    // An upright wall has a normal.y of 0 and is climbed. A surface that leans over further than
    // -0.1 ends the crawl, though the move up to it is still made.
    if (IsAirWall(below) || nearest.normal.y < -Fp::Point1) {
      Ended = true;
    } else {
      m_normal = nearest.normal;
      // At the foot of a wall, ahead is at right angles to both ways along it. Adding the old
      // normal decides for the way up.
      m_dir = along(m_normal, ahead * Fp2(2) + normal);
    }
    return;
  }
  // The surface falls away: it looks back for the other side of the edge.
  const Fp2 beyond = lifted + probe * Fp2(step * reach);
  // Starts 0.3 below the surface, one step ahead, and looks back two steps. On a ledge it meets
  // the side face, and the actor is moved to that point.
  const RaycastHit2DWarp edge =
      PhysicsUtility::Raycast(beyond - normal * Fp2(Fp::Point3), -ahead, step * Fp::Two, m_layerMask);
  if (edge && !IsAirWall(edge)) {
    m_normal = edge.normal;
    // Goes on away from the old surface: off a floor with normal (0, 1) on to a side with normal
    // (1, 0), the new direction is (0, -1).
    m_dir = along(m_normal, -normal);
    deltaMove = edge.point - position;
  } else {
    // With no surface to hold on to, it ends without a move.
    Ended = true;
  }
}

}  // namespace zarn
