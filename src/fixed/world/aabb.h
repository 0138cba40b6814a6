/*
 * Provides an axis-aligned box, held as two corners, with an overlap test and ways to combine or
 * stretch it; bounds are compared as raw fixed-point values, and results are new boxes, so the
 * operands stay unchanged.
 */
#pragma once

#include <algorithm>

#include "fixed/fp_vector.h"

namespace zarn::Corvex {
namespace Collision {

struct AABB {
  Fp2 LowerBound, UpperBound;

  // Common edges count.
  bool Touches(const AABB& other) const {
    return LowerBound.x.value <= other.UpperBound.x.value && other.LowerBound.x.value <= UpperBound.x.value &&
           LowerBound.y.value <= other.UpperBound.y.value && other.LowerBound.y.value <= UpperBound.y.value;
  }

  AABB Union(const AABB& other) const {
    return {{Lesser(LowerBound.x, other.LowerBound.x), Lesser(LowerBound.y, other.LowerBound.y)},
            {Greater(UpperBound.x, other.UpperBound.x), Greater(UpperBound.y, other.UpperBound.y)}};
  }

  // Boxes that don't touch give an inverted result: 0 to 1 and 3 to 4 on an axis give lower 3 and
  // upper 1.
  AABB Intersection(const AABB& other) const {
    return {{Greater(LowerBound.x, other.LowerBound.x), Greater(LowerBound.y, other.LowerBound.y)},
            {Lesser(UpperBound.x, other.UpperBound.x), Lesser(UpperBound.y, other.UpperBound.y)}};
  }

  // What the box covers on a way along `move`.
  AABB Swept(Fp2 move) const {
    // On each axis one side shifts, the one facing the move: (0, 0) to (1, 1) swept by (3, -2)
    // becomes (0, -2) to (4, 1).
    AABB result = *this;
    (move.x >= Fp() ? result.UpperBound : result.LowerBound).x += move.x;
    (move.y >= Fp() ? result.UpperBound : result.LowerBound).y += move.y;
    return result;
  }

  friend bool operator==(const AABB&, const AABB&) = default;

 private:
  static Fp Lesser(Fp a, Fp b) { return Fp::RawFp(std::min(a.value, b.value)); }
  static Fp Greater(Fp a, Fp b) { return Fp::RawFp(std::max(a.value, b.value)); }
};

}  // namespace Collision
using Collision::AABB;
}  // namespace zarn::Corvex
