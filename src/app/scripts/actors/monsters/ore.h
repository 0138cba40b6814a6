#pragma once

#include "app/scripts/actors/aiming.h"

namespace zarn {

// A flying head that keeps its distance.
class ActorJs_respawn_head : public ActorJs_aiming {
 public:
  Fp m_kDefaultDistance = 6;
  Fp m_distance = 6;
};

}  // namespace zarn
