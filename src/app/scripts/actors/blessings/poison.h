#pragma once

#include "app/scripts/runtime/actor_js_kind.h"
#include "app/scripts/runtime/held.h"

namespace zarn {

// A dragon of poison, which looks for somebody to spit at.
class ActorJs_puffer : public ActorJs_kind {
 public:
  HIDDEN Held<PlayerObj> m_nearestEnemy;
  Fp m_directionDegree;  // in radians
  Fp2 m_direction{1, 0};

  void Renew() override { m_nearestEnemy = {}; }
};

}  // namespace zarn
