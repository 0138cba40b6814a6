#pragma once

#include "fixed/fp_math.h"

namespace zarn {
namespace GamePlay::FpConstValue {

// The factors of damping: 0.48 and 0.235 as floats hold them.
struct FpMathValues {
  static constexpr int64_t SMOOTHSTEPPoint47999998927116394 = 2061584256;
  static constexpr int64_t SMOOTHSTEPPoint23499999940395355 = 1009317312;
  static constexpr Fp Smoothsteppoint47999998927116394 = Fp::RawFp(SMOOTHSTEPPoint47999998927116394);
  static constexpr Fp Smoothsteppoint23499999940395355 = Fp::RawFp(SMOOTHSTEPPoint23499999940395355);
};

}  // namespace GamePlay::FpConstValue
namespace GamePlay::FixedPointUtil {

// The usual helpers of game code, in fixed point. Angles are in degrees unless told otherwise.
struct MathFpExtra {
  static Fp Repeat(Fp t, Fp length);
  static Fp PingPong(Fp t, Fp length);
  static Fp DeltaAngle(Fp current, Fp target);
  static Fp LerpAngle(Fp a, Fp b, Fp t);
  static Fp MoveTowards(Fp current, Fp target, Fp maxDelta);
  static Fp MoveTowardsAngle(Fp current, Fp target, Fp maxDelta);
  // A critically damped spring.
  static Fp SmoothDampFp(Fp current, Fp target, Fp& currentVelocity, Fp smoothTime, Fp maxSpeed, Fp dt);
  static bool Approximately(Fp a, Fp b);
  static int32_t RoundToInt(Fp value) { return static_cast<int32_t>(MathFp::round(value)); }

  static constexpr Fp Clamp01(Fp t) {
    const Fp atMost = Fp::One < t ? Fp::One : t;
    return Fp::Zero > atMost ? Fp::Zero : atMost;
  }
  static constexpr Fp2 Clamp01(Fp2 v) { return MathFp::clamp(v, Fp2::zero, Fp2::one); }
  static constexpr Fp3 Clamp01(Fp3 v) { return MathFp::clamp(v, Fp3::zero, Fp3::one); }
  static constexpr Fp4 Clamp01(Fp4 v) { return MathFp::clamp(v, Fp4::zero, Fp4::one); }
#define EACH(T) \
  static constexpr T Lerp(T from, T to, Fp t) { return MathFp::lerp(from, to, Clamp01(t)); } \
  static constexpr T LerpUnclamped(T from, T to, Fp t) { return MathFp::lerp(from, to, t); }
  EACH(Fp)
  EACH(Fp2)
  EACH(Fp3)
  EACH(Fp4)
#undef EACH

  // Each component becomes -1, 0 or 1; halves count.
  static Fp2 Digitize(Fp2& v);
  static Fp2 Fp2Rotate(Fp2 v, Fp deltaRadian);
  static Fp PerlinNoise(Fp x, Fp y);  // in [0, 1]
};

// Improved Perlin noise; 0 at every point of the lattice.
struct PerlinFp {
  HIDDEN static const int32_t perm[257];  // the published permutation, its first entry again at the end
  static Fp Fade(Fp t) { return t * t * t * (t * (t * 6 - 15) + 10); }
  static Fp Lerp(Fp t, Fp a, Fp b) { return a + t * (b - a); }
  static Fp Grad(int32_t hash, Fp x) { return hash & 1 ? -x : x; }
  static Fp Grad(int32_t hash, Fp x, Fp y) { return (hash & 1 ? -x : x) + (hash & 2 ? -y : y); }
  static Fp Grad(int32_t hash, Fp x, Fp y, Fp z);

  static Fp Noise(Fp x);
  static Fp Noise(Fp x, Fp y);
  static Fp Noise(Fp2 v) { return Noise(v.x, v.y); }
  static Fp Noise(Fp x, Fp y, Fp z);
  static Fp Noise(Fp3 v) { return Noise(v.x, v.y, v.z); }

  // The sum of ever finer and weaker octaves.
  static Fp Fbm(Fp x, int32_t octave);
  static Fp Fbm(Fp x, Fp y, int32_t octave) { return Fbm(Fp2(x, y), octave); }
  static Fp Fbm(Fp2 v, int32_t octave);
  static Fp Fbm(Fp x, Fp y, Fp z, int32_t octave) { return Fbm(Fp3(x, y, z), octave); }
  static Fp Fbm(Fp3 v, int32_t octave);
};

}  // namespace GamePlay::FixedPointUtil
using GamePlay::FixedPointUtil::MathFpExtra;
}  // namespace zarn
