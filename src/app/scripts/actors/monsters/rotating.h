#pragma once

#include "app/scripts/actors/aiming.h"

namespace zarn {

// A trap with a beam on each side.
class ActorJs_rotate_ray : public ActorJs_aiming {
 public:
  Fp m_laserLength = 5;
};

}  // namespace zarn
