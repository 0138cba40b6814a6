#pragma once

#include "engine/scene/vectors.h"

namespace zarn::Plexin {

// What a phone knows of its own movement. Devices without such sensors feel nothing.
class MotionSensors {
 public:
  static void SwitchGyroscope(bool on);
  static Vector3 Acceleration();  // in multiples of gravity, which counts too: towards the ground
};

}  // namespace zarn::Plexin
