#pragma once

#include "app/scripts/runtime/actor_js_kind.h"

namespace zarn {

// Carries a shield in front, and thorns behind.
class ActorJs_destroy_002 : public ActorJs_kind {
 public:
  Fp m_nextDefendCiReadyTime;  // of the thorns, in the time of the battle
};

}  // namespace zarn
