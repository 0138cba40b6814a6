#pragma once

#include "app/scripts/runtime/actor_js_kind.h"

namespace zarn {

// A magnet: two of them draw each other near or push each other away.
class ActorJs_citie : public ActorJs_kind {
 public:
  Fp m_distance = 6;  // that the last one drew it near
};

}  // namespace zarn
