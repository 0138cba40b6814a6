#pragma once

#include <type_traits>

#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/hits.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {

// For bullets of passives that hit: nothing happens unless a hero stands behind the bullet and a player was hit.
template <class F> auto OnHit(F body) {
  return [body](ActorCall& c) {
    if (!c.root || !c.foe) return true;
    if constexpr (std::is_void_v<decltype(body(c))>) {
      body(c);
      return true;
    } else {
      return static_cast<bool>(body(c));
    }
  };
}

// Some passives slow by a fixed amount.
inline const Fp slowTime = Fp::Point5 + 3, slowStrength = Fp::Point05 + Fp::Point03;

}  // namespace zarn
