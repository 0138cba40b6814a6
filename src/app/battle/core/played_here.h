#pragma once

#include "app/battle/fwd.h"

namespace zarn {

// A hero that somebody plays, and no copy of one.
bool IsMainHero(const PlayerObj& player);

// A hero whose player sits at this device: one's own, or both where two share the screen.
bool IsPlayedHere(ActorBase& actor);

}  // namespace zarn
