/*
 * Compares the device's gravity in each frame with a smoothed copy that lags behind it, and shifts
 * the target from its base position by the difference. Once the copy has caught up, the difference
 * is gone and the target returns. SetTarget has to come first, as it records the base and Update
 * does nothing without a target.
 */
#include "math/physics/gravity_sensor2d.h"

#include <algorithm>

#include "engine/core/frame_time.h"
#include "engine/input/motion_sensors.h"
#include "engine/scene/game_object.h"
#include "framework/time/clocks.h"

namespace zarn {
namespace {

constexpr float unitsPerGravity = 100;

// A critically damped spring.
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float dt) {
  const float omega = 2 / smoothTime, x = omega * dt;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const Vector3 change = current - target, step = (velocity + change * omega) * dt;
  velocity = (velocity - step * omega) * decay;
  const Vector3 next = target + (change + step) * decay;
  // Positive only when the step went past the target. From 0 towards 10, a next value of 9 gives
  // 10 * -1 and is kept; 11 gives 10 * 1, so 10 is returned.
  if ((target - current).Dot(next - target) <= 0) return next;
  velocity = {};  // it would go too far
  return target;
}

}  // namespace

std::function<Vector3()> GravitySensor2D::getAcceleration = &Plexin::MotionSensors::Acceleration;

void GravitySensor2D::SetTarget(Ptr<Transform> target, float rate) {
  m_target = target;
  m_rate = rate;
  // Whatever position the target has now becomes its rest position, including a shift that is
  // still under way.
  m_basePos = target ? target->localPosition() : Vector3();
}

void GravitySensor2D::Update() {
  if (!m_target) return;
  const float dt = Moxa::GameTime::deltaTime();
  const Vector3 gravity = getAcceleration();
  // A squared length, so changes of up to about 0.22 between frames count as still.
  const bool isStill = (gravity - m_curGravity).SqrMagnitude() <= 0.05f;
  m_stopTime = isStill ? m_stopTime + dt : 0;
  m_curGravity = gravity;
  // During the first 1.5 seconds of stillness the copy follows more slowly, so the shift fades
  // gently.
  const bool hasJustStopped = m_stopTime > 0 && m_stopTime < 1.5f;
  m_lastGravity = SmoothDamp(m_lastGravity, gravity, m_curVelocity, hasJustStopped ? 1.2f : 0.4f, FrameTime::deltaTime);
  const Vector3 goal = m_basePos + Vector3((m_curGravity - m_lastGravity).XY()) * unitsPerGravity * m_rate;
  const Vector3 position = m_target->localPosition();
  // Covers a share of the remaining way: 0.16 of it at 0.02 seconds. From 0.125 seconds on the
  // clamp lands exactly on the goal instead of beyond it.
  m_target->SetLocalPosition(position + (goal - position) * std::clamp(dt * 8, 0.0f, 1.0f));
}

}  // namespace zarn
