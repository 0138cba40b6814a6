/*
 * Helpers for interpolation, angles and movement over time. The angle functions find the shortest
 * turn through DeltaAngle, which relies on Repeat for wrapping. SmoothDampFp works mostly with the
 * fast operations that skip saturation, so its operands must stay in range, and the caller keeps
 * its velocity between calls.
 */
#include "fixed/fp_extra.h"

namespace zarn::GamePlay::FixedPointUtil {

// Floor makes a negative t wrap upward: Repeat(-30, 360) is -30 + 360 = 330. The clamp catches
// what rounding leaves outside [0, length].
Fp MathFpExtra::Repeat(Fp t, Fp length) {
  const Fp rest = t - MathFp::floor(t / length) * length;
  const Fp atMost = length < rest ? length : rest;
  return Fp::Zero > atMost ? Fp::Zero : atMost;
}

Fp MathFpExtra::PingPong(Fp t, Fp length) { return length - Fp::Abs(Repeat(t, length * 2) - length); }

// The result lies in (-180, 180]: from 350 to 10 the wrapped difference is 20, from 10 to 350 it
// is 340 and becomes -20.
Fp MathFpExtra::DeltaAngle(Fp current, Fp target) {
  const Fp delta = Repeat(target - current, 360);
  return delta > 180 ? delta - 360 : delta;
}

Fp MathFpExtra::LerpAngle(Fp a, Fp b, Fp t) { return a + DeltaAngle(a, b) * Clamp01(t); }

Fp MathFpExtra::MoveTowards(Fp current, Fp target, Fp maxDelta) {
  if (Fp::Abs(target - current) <= maxDelta) return target;
  return current + MathFp::sign(target - current) * maxDelta;
}

Fp MathFpExtra::MoveTowardsAngle(Fp current, Fp target, Fp maxDelta) {
  const Fp delta = DeltaAngle(current, target);
  if (-maxDelta < delta && delta < maxDelta) return target;
  // Goes the short way and does not wrap the result: 350 towards 10 by 5 gives 355, by 20 gives
  // 370.
  return MoveTowards(current, current + delta, maxDelta);
}

Fp MathFpExtra::SmoothDampFp(Fp current, Fp target, Fp& velocity, Fp smoothTime, Fp maxSpeed, Fp dt) {
  using Factors = GamePlay::FpConstValue::FpMathValues;
  const Fp time = Fp::Point0001 > smoothTime ? Fp::Point0001 : smoothTime;
  const Fp omega = Fp::Two / time;
  const Fp x = Fp::FastMul(omega, dt);
  const Fp square = Fp::FastMul(Fp::FastMul(Factors::Smoothsteppoint47999998927116394, x), x);
  const Fp cube = Fp::FastMul(Fp::FastMul(Fp::FastMul(Factors::Smoothsteppoint23499999940395355, x), x), x);
  const Fp decay = Fp::One / Fp::FastAdd(Fp::FastAdd(Fp::FastAdd(Fp::One, x), square), cube);

  const Fp maxChange = Fp::FastMul(maxSpeed, time);
  Fp change = Fp::FastSub(current, target);
  change = maxChange < change ? maxChange : change;
  change = -maxChange > change ? -maxChange : change;

  const Fp shifted = Fp::FastSub(current, change);
  const Fp pull = Fp::FastMul(Fp::FastAdd(velocity, Fp::FastMul(omega, change)), dt);
  velocity = Fp::FastMul(Fp::FastSub(velocity, Fp::FastMul(omega, pull)), decay);
  const Fp output = Fp::FastAdd(shifted, Fp::FastMul(Fp::FastAdd(change, pull), decay));
  // Equal answers mean that output is past target: from 0 to 10, an output of 11 gives true twice.
  if ((Fp::FastSub(target, current) > Fp::Zero) != (output > target)) return output;
  velocity = Fp::Zero;  // it would have overshot
  return target;
}

bool MathFpExtra::Approximately(Fp a, Fp b) {
  const Fp relative = Fp::OneEMinus6 * MathFp::max(Fp::Abs(a), Fp::Abs(b));
  // The fixed minimum, 8 * 4294 raw or about 0.000008, rules up to magnitude 8; beyond that the
  // tolerance grows with the numbers.
  return Fp::Abs(b - a) < MathFp::max(relative, Fp::Epsilon * 8);
}

Fp2 MathFpExtra::Digitize(Fp2& v) {
  const auto digit = [](Fp x) { return x >= Fp::Point5 ? Fp::One : x <= -Fp::Point5 ? -Fp::One : Fp::Zero; };
  return v = {digit(v.x), digit(v.y)};
}

Fp2 MathFpExtra::Fp2Rotate(Fp2 v, Fp angle) {
  const Fp sine = MathFp::sin(angle), cosine = MathFp::cos(angle);
  return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

Fp MathFpExtra::PerlinNoise(Fp x, Fp y) { return (PerlinFp::Noise(x, y) + Fp::One) * Fp::Point5; }

}  // namespace zarn::GamePlay::FixedPointUtil
