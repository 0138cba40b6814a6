#pragma once

#include <functional>

#include "engine/scene/transform.h"

namespace zarn {

// Shifts an object a little when the device is tilted, as if one looked past it. The shift fades when the
// device is held still.
class GravitySensor2D : public Component {
 public:
  float m_rate = 1;
  Ptr<Transform> m_target;  // at first its own object

  void SetTarget(Ptr<Transform> target, float rate);

  HIDDEN static std::function<Vector3()> getAcceleration;  // the device's

  HIDDEN void Start() override { SetTarget(&transform(), m_rate); }

 private:
  void Update() override;

  Vector3 m_basePos;
  Vector3 m_lastGravity, m_curVelocity;  // smoothed, and how that changes
  Vector3 m_curGravity;
  float m_stopTime = 0;  // for how long the device has been nearly still
};

}  // namespace zarn
