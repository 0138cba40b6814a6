#pragma once

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"

namespace zarn {

// Actors find out who hits whom; what that does is for the battle to say.
struct HIDDEN ActorHitHooks {
  // False when the hit came to nothing. Without a battle none lands.
  static inline bool (*Land)(Ptr<ActorBase> attacker, Ptr<ActorBase> victim, Ptr<HitBox> attack, Ptr<BehitBox> body) =
      nullptr;
};

}  // namespace zarn
