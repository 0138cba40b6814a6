/*
 * Compares a wanted move with an excluded direction by the angle between the two, and clears the
 * move when they are too close.
 */
#include "app/input/exclude_input_direction.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace zarn {
namespace {

float AngleBetween(Vector2 a, Vector2 b) {
  const float size = std::sqrt(a.SqrMagnitude() * b.SqrMagnitude());
  if (size < 1e-15f) return 0;
  // Rounding can push the quotient slightly past 1, where acos gives NaN.
  return std::acos(std::clamp(a.Dot(b) / size, -1.0f, 1.0f)) * 180 / std::numbers::pi_v<float>;
}

}  // namespace

bool ExcludeInputDirection::CheckCanMove(Vector2& direction) const {
  struct Way {
    ExcludeDir name;
    Vector2 direction;
  };
  constexpr float halfSector = 45;
  for (const Way& way : {Way{ExcludeDir::Up, {0, 1}},
                         {ExcludeDir::Left, {-1, 0}},
                         {ExcludeDir::Down, {0, -1}},
                         {ExcludeDir::Right, {1, 0}}}) {
    if (!Has(exlucdeDir, way.name)) continue;
    // With Up excluded, (1, 2) is about 27 degrees off and is cleared, while (2, 1) at about 63
    // passes.
    if (AngleBetween(way.direction, direction) < halfSector) direction = {};
    return direction != Vector2();
  }
  return true;
}

}  // namespace zarn
