/*
 * Gives battle code one set of math functions over scalars, vectors and matrices, plus a seeded
 * random generator. The elementary functions pass on to Fp and so take over its NaN, infinity and
 * rounding rules; vector overloads are put together from scalar or narrower ones. MathFp holds no
 * state, whereas Random changes with each draw, so the order of draws is part of the result.
 */
#pragma once

#include <bit>

#include "fixed/fp_vector.h"

namespace zarn {
namespace Detmath::FixedPoint {

// The math library of battle logic. Products and sums are taken in the order written here: rounding and
// saturation make the results depend on it.
struct MathFp {
  static Fp sqrt(Fp x) { return Fp::Sqrt(x); }
  static Fp sin(Fp x) { return Fp::Sin(x); }
  static Fp cos(Fp x) { return Fp::Cos(x); }
  static Fp tan(Fp x) { return Fp::Tan(x); }
  static Fp atan2(Fp y, Fp x) { return Fp::Atan2(y, x); }
  static Fp pow(Fp base, Fp exponent) { return Fp::Pow(base, exponent); }
  static constexpr Fp ceil(Fp x) { return Fp::Ceiling(x); }
  // Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
  static constexpr Fp round(Fp x) { return Fp::Round(x); }
  static constexpr Fp floor(Fp x) { return Fp::Floor(x); }

  static constexpr Fp abs(Fp x) { return Fp::Abs(x); }
  static constexpr Fp2 abs(Fp2 v) { return {abs(v.x), abs(v.y)}; }
  static constexpr Fp sign(Fp x) { return Fp::Sign(x); }
  static constexpr bool isnan(Fp x) { return Fp::IsNaN(x); }
  // Zero gives Inf and a negative number NaN, by the rules of division and Sqrt.
  static Fp rsqrt(Fp x) { return Fp::One / sqrt(x); }
  // The factor is cut after 32 fraction bits, and the error grows with x: 180 gives raw
  // 13493037600, which is 104 less than Pi.
  static constexpr Fp radians(Fp x) { return x * Fp::PiOver180; }
  static constexpr Fp degrees(Fp x) { return x * Fp::PiOver180Inverse; }

  static constexpr int32_t min(int32_t x, int32_t y) { return x < y ? x : y; }
  static constexpr int32_t max(int32_t x, int32_t y) { return x > y ? x : y; }
  // With something that is no number the second operand wins.
  static constexpr Fp min(Fp x, Fp y) { return x < y ? x : y; }
  static constexpr Fp max(Fp x, Fp y) { return x > y ? x : y; }
  static constexpr Fp2 min(Fp2 a, Fp2 b) { return {min(a.x, b.x), min(a.y, b.y)}; }
  static constexpr Fp2 max(Fp2 a, Fp2 b) { return {max(a.x, b.x), max(a.y, b.y)}; }
  static constexpr Fp3 min(Fp3 a, Fp3 b) { return {min(a.xy(), b.xy()), min(a.z, b.z)}; }
  static constexpr Fp3 max(Fp3 a, Fp3 b) { return {max(a.xy(), b.xy()), max(a.z, b.z)}; }
  static constexpr Fp4 min(Fp4 a, Fp4 b) { return {min(a.xyz(), b.xyz()), min(a.w, b.w)}; }
  static constexpr Fp4 max(Fp4 a, Fp4 b) { return {max(a.xyz(), b.xyz()), max(a.w, b.w)}; }
// In clamp x is the second operand both times, so NaN stays NaN, and low wins where it exceeds
// high. In lerp s is not limited: values outside [0, 1] go beyond x and y.
#define EACH(T) \
  static constexpr T clamp(T x, T low, T high) { return max(low, min(high, x)); } \
  static constexpr T lerp(T x, T y, Fp s) { return x + s * (y - x); }
  EACH(Fp)
  EACH(Fp2)
  EACH(Fp3)
  EACH(Fp4)
#undef EACH

  static constexpr Fp dot(Fp2 a, Fp2 b) { return a.x * b.x + a.y * b.y; }
  static constexpr Fp dot(Fp3 a, Fp3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
  static constexpr Fp dot(Fp4 a, Fp4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
  static constexpr Fp lengthsq(Fp2 v) { return dot(v, v); }
  // The sum of squares saturates near 2^31, so no length comes out above about 46341.
  static Fp length(Fp2 v) { return sqrt(dot(v, v)); }
  static Fp length(Fp3 v) { return sqrt(dot(v, v)); }
  static constexpr Fp distancesq(Fp2 a, Fp2 b) { return lengthsq(b - a); }
  static Fp distance(Fp2 a, Fp2 b) { return length(b - a); }
  static Fp distance(Fp3 a, Fp3 b) { return length(b - a); }
  // A vector without length has no direction: its components are no numbers.
  static Fp2 normalize(Fp2 v) { return Fp2(rsqrt(dot(v, v))) * v; }
  static Fp3 normalize(Fp3 v) { return rsqrt(dot(v, v)) * v; }
  static Fp2 normalizesafe(Fp2 v, Fp2 otherwise = {});
  static constexpr Fp maxabscomponent(Fp2 v) { return max(abs(v.x), abs(v.y)); }
  // Expects n to have length 1. With i = (1, -1) and n = (0, 1) the dot product is -1, so i - (0,
  // -2) gives (1, 1).
  static constexpr Fp2 reflect(Fp2 i, Fp2 n) {
    const Fp2 twice = Fp2(Fp::Two) * n;
    return i - twice * Fp2(dot(i, n));
  }

  static constexpr Fp2 select(Fp2 a, Fp2 b, bool second) { return second ? b : a; }
  static constexpr uint2 select(uint2 a, uint2 b, bool2 second) { return {second.x ? b.x : a.x, second.y ? b.y : a.y}; }
  // Raw values are compared, so NaN equals NaN, unlike with floats.
  static constexpr bool2 equal(Fp2 a, Fp2 b) { return {a.x == b.x, a.y == b.y}; }
  static constexpr bool2 equal(int2 a, int2 b) { return {a.x == b.x, a.y == b.y}; }
  static constexpr bool2 notequal(Fp2 a, Fp2 b) { return {a.x != b.x, a.y != b.y}; }
  static constexpr bool any(bool2 b) { return b.x || b.y; }
  static constexpr bool all(bool2 b) { return b.x && b.y; }
  static constexpr Fp3 mul(const Fp3x3& m, Fp3 v) { return m.c0 * v.x + m.c1 * v.y + m.c2 * v.z; }
  static constexpr Fp4 mul(const Fp4x4& m, Fp4 v) { return m.c0 * v.x + m.c1 * v.y + m.c2 * v.z + m.c3 * v.w; }

  static constexpr int32_t lzcnt(uint64_t x) { return std::countl_zero(x); }
  static constexpr uint32_t csum(uint2 v) { return v.x + v.y; }
  static constexpr uint32_t csum(uint3 v) { return v.x + v.y + v.z; }
  static constexpr uint32_t csum(uint4 v) { return v.x + v.y + v.z + v.w; }
#define EACH(T) \
  static uint32_t hash(const T& v) { return static_cast<uint32_t>(v.GetHashCode()); }
  EACH(bool2)
  EACH(int2)
  EACH(uint2)
  EACH(uint3)
  EACH(uint4)
  EACH(Fp2)
  EACH(Fp3)
  EACH(Fp4)
  EACH(Fp3x3)
  EACH(Fp4x4)
  EACH(QuaternionFp)
#undef EACH
  static constexpr int32_t asint(uint32_t x) { return static_cast<int32_t>(x); }
  // Of fixed-point numbers: the whole part.
  static constexpr uint32_t asuint(Fp x) { return static_cast<uint32_t>(x); }
  static constexpr uint2 asuint(int2 v) { return {static_cast<uint32_t>(v.x), static_cast<uint32_t>(v.y)}; }
  // Whole parts are rounded down and keep their bits, so -0.5 gives 0xFFFFFFFF.
  static constexpr uint2 asuint(Fp2 v) { return {asuint(v.x), asuint(v.y)}; }
  static constexpr uint3 asuint(Fp3 v) { return {asuint(v.x), asuint(v.y), asuint(v.z)}; }
  static constexpr uint4 asuint(Fp4 v) { return {asuint(v.x), asuint(v.y), asuint(v.z), asuint(v.w)}; }
};

inline Fp2 MathFp::normalizesafe(Fp2 v, Fp2 otherwise) {
  const Fp square = dot(v, v);
  // The limit is raw 42, so vectors shorter than about 0.0001, whose squares keep only a few bits,
  // yield otherwise instead of a crude direction.
  return square > Fp::OneEMinus8 ? v * Fp2(rsqrt(square)) : otherwise;
}

// The battles' generator. A copy continues the same sequence on its own.
struct Random {
  uint32_t state = 0;  // the next draw

  constexpr Random() = default;
  constexpr explicit Random(uint32_t seed) { InitState(seed); }
  constexpr void InitState(uint32_t seed) { state = Next(seed); }  // seed 0 only ever draws 0

  // Returns the old state and steps afterwards. That is why InitState already steps once:
  // otherwise the first draw would be the seed itself.
  constexpr uint32_t NextState() {
    const uint32_t drawn = state;
    state = Next(state);
    return drawn;
  }
  constexpr int32_t NextInt(int32_t min, int32_t max) {  // in [min, max)
    const uint64_t span = static_cast<uint32_t>(max - min);
    // Scales 32 random bits to span: min 10, max 20 and a draw of 2^31 give 10 * 2^31 >> 32 = 5,
    // thus 15. A draw is used up even when min equals max.
    return min + static_cast<int32_t>(NextState() * span >> 32);
  }
  constexpr Fp NextFp() { return Fp::RawFp(NextState()); }  // in [0, 1)
  // The product rounds down, so max stays out of reach while min is below it and their difference
  // fits the range.
  constexpr Fp NextFp(Fp min, Fp max) {
    const Fp drawn = NextFp();
    return drawn * (max - min) + min;
  }

 private:
  // A xorshift step: it maps distinct states to distinct states and zero to itself, so a sequence
  // that starts from another state never falls to zero.
  static constexpr uint32_t Next(uint32_t s) {
    s ^= s << 13;
    s ^= s >> 17;
    return s ^ s << 5;
  }
};

}  // namespace Detmath::FixedPoint
using Detmath::FixedPoint::MathFp;
}  // namespace zarn
