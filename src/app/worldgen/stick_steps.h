#pragma once

#include <cmath>

#include "app/worldgen/world_gen_define.h"

namespace zarn {

// Turns a stick into single steps along an axis: holding it makes one, turning it another.
class HIDDEN StickSteps {
 public:
  // (0, 0) when this value makes no step.
  Vector2Int Next(Vector2 stick) {
    const Vector2Int before = last;
    last = {};
    if (stick.Magnitude() < 0.5f) return {};
    if (std::abs(stick.x) > std::abs(stick.y)) last.x = stick.x > 0 ? 1 : -1;
    else last.y = stick.y > 0 ? 1 : -1;
    return last == before ? Vector2Int() : last;
  }

 private:
  Vector2Int last;
};

}  // namespace zarn
