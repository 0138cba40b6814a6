#pragma once

#include "fixed/fp.h"

namespace zarn {
namespace Detmath::FixedPoint {

struct Fp2 {
  Fp x, y;

  constexpr Fp2() = default;
  constexpr Fp2(Fp x, Fp y) : x(x), y(y) {}
  friend constexpr Fp2 operator+(Fp2 a, Fp2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Fp2 operator-(Fp2 a, Fp2 b) { return {a.x - b.x, a.y - b.y}; }
  bool Equals(Fp2 other) const { return x == other.x && y == other.y; }
};

struct Fp3 {
  Fp x, y, z;
};

}  // namespace Detmath::FixedPoint
using Detmath::FixedPoint::Fp2;
using Detmath::FixedPoint::Fp3;
}  // namespace zarn
