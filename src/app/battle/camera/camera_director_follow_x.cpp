#include <algorithm>
#include <cmath>
#include <limits>

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_follow.h"
#include "engine/anim/curve/smooth_damp.h"
#include "engine/core/nearly_equal.h"

namespace zarn {

float CameraDirector::focusXSmooth(float x, float dt) {
  const Ptr<ActorBase> actor = FollowPlayer->Followed();
  if (!actor) return x;
  const bool isMoving = !actor->ActorPosition || actor->ActorPosition->RealVelocityByDeltaPos().x != Fp::Zero ||
                        !AreNearlyEqual(x, m_focusBasePos.x);
  if (!m_lastXInit) {
    m_lastXInit = true;
    m_lastTimeIsMoving = isMoving;
    return m_lastX = m_referX = m_xTarget = x;
  }
  if (isMoving != m_lastTimeIsMoving) {
    m_lastTimeIsMoving = isMoving;
    if (!isMoving && !StartStopping(x, dt)) return m_lastX;
  }
  return m_lastX = isMoving ? xMoveFollow(x) : xStopFollow(dt);
}

// The followed has come to rest. False when the camera may rest as well.
bool CameraDirector::StartStopping(float x, float dt) {
  const float rest = CurZLevel.XDiffStartMove;
  m_xStopDir = m_xStopRemainTime = 0;
  if (std::abs(m_referX - x) < rest) return false;
  m_referX = m_referX < x ? x - rest : x + rest;
  if (m_lastX == m_referX) return false;
  m_xTarget = m_referX;
  m_xStopDir = m_lastX < m_referX ? 1.0f : -1.0f;
  // The curve is entered where it is as far from its end as the camera from its goal.
  const float covered = m_xStopCurveEndPoint.y - std::abs(m_referX - m_lastX);
  m_xStopRemainTime = m_xStopCurveEndPoint.x - CurZLevel.XStopCurveInverse.Evaluate(covered) + dt;
  return true;
}

float CameraDirector::xMoveFollow(float x) {
  const float away = std::abs(x - m_referX), rest = CurZLevel.XDiffStartMove, most = CurZLevel.XDiffMax;
  if (away <= rest) return m_referX;
  const float side = static_cast<float>((x > m_lastX) - (x < m_lastX));
  if (away >= most) return m_referX = x - side * most;
  const float chase = CurZLevel.XChaseMoveVal;
  return m_referX + side * CurZLevel.XChaseCurve.Evaluate((away - rest) / chase) * (chase + rest - most);
}

float CameraDirector::xStopFollow(float dt) {
  if (m_xStopRemainTime <= 0) return m_lastX;
  m_xStopRemainTime = std::max(m_xStopRemainTime - dt, 0.0f);
  const float covered = CurZLevel.XStopCurve.Evaluate(m_xStopCurveEndPoint.x - m_xStopRemainTime);
  return m_xTarget - (m_xStopCurveEndPoint.y - covered) * m_xStopDir;
}

// Who only steps back in a fight, or is thrown back, doesn't turn the picture. Who stands still and faces the other way
// turns it after a second.
float CameraDirector::LookAhead(float x, float dt) {
  const Ptr<ActorBase> actor = FollowPlayer->Followed();
  if (!actor) return 0;
  const float side = actor->Dir();
  const bool isNew = !m_lastXInit;
  m_xTurn = side == m_xLeadSide ? 0 : m_xTurn + std::abs(x - m_focusBasePos.x) + CurZLevel.XLeadTurn * dt;
  if (isNew || m_xTurn > CurZLevel.XLeadTurn) m_xLeadSide = side;
  const float lead = CurZLevel.XLead * m_xLeadSide;
  if (isNew) {
    m_xLeadSpeed = 0;
    m_xLead = lead;
  }
  constexpr float anySpeed = std::numeric_limits<float>::infinity();
  return m_xLead = SmoothDamp(m_xLead, lead, m_xLeadSpeed, CurZLevel.XLeadTime, anySpeed, dt);
}

}  // namespace zarn
