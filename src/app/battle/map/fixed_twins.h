#pragma once

#include "engine/scene/game_object.h"

namespace zarn {

// Online battles read the places, sizes and colliders of a stage in fixed point. Elements without such twins of their own
// get them here, cut to thousandths: clients that see the same content get the same numbers.
void AddFixedTwins(const GameObject& stage);

}  // namespace zarn
