#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

namespace zarn {

// Equal but for what arithmetic loses.
inline bool AreNearlyEqual(float a, float b) {
  const float tolerance = std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
  return std::abs(a - b) < tolerance;
}

}  // namespace zarn
