#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

namespace zarn {

// Whether two values of a device are the same but for what arithmetic has lost.
inline bool AreNearlyEqual(float a, float b) {
  const float tolerance = std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
  return std::abs(a - b) < tolerance;
}

}  // namespace zarn
