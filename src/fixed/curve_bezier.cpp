/*
 * Works on Bézier segments in fixed point: evaluates them and searches for the parameter t at
 * which a segment reaches a given time. Both searches share t, diff and the two limits through
 * references, so one can go on where the other stopped. The caller sets diff beforehand; at or
 * below the precision neither search takes a step.
 */
#include "fixed/curve_fp.h"
#include "fixed/fail.h"
#include "fixed/fp_math.h"

namespace zarn {

namespace {

constexpr int rounds = 20;
constexpr Fp precision = Fp::OneEMinus7;

}  // namespace

Fp AnimationCurveFp::CubicBezier(Fp4 coefficients, Fp t) {
  const Fp square = t * t;
  return MathFp::dot(Fp4(1, t, square, square * t), coefficients);
}

Fp AnimationCurveFp::CubicBezier(Fp3 coefficients, Fp t) {
  return coefficients.x + t * coefficients.y + t * t * coefficients.z;
}

// Overwrites coords as it blends neighbours: 0, 1, 1 at t = 0.5 become 0.5 and 1, then 0.75. Going
// upwards in j reads coords[j + 1] before it is replaced.
Fp AnimationCurveFp::DeCasteljauBezier(int32_t degree, std::vector<Fp>& coords, Fp t) {
  if (degree < 0 || static_cast<size_t>(degree) >= coords.size()) {
    Fail(FixedFault::OutOfRange, std::to_string(coords.size()) + " points are no curve of degree " + std::to_string(degree));
  }
  for (int32_t level = degree; level > 0; --level) {
    for (size_t j = 0; j < static_cast<size_t>(level); ++j) coords[j] = (Fp::One - t) * coords[j] + t * coords[j + 1];
  }
  return coords[0];
}

// Assumes that x rises with t: too late a time lowers the top, otherwise the bottom rises.
void AnimationCurveFp::UpdateTLimits(Fp x, Fp time, Fp t, Fp& tBottom, Fp& tTop) {
  const Fp inside = MathFp::max(tBottom, MathFp::min(tTop, t));
  (x > time ? tTop : tBottom) = inside;
}

void AnimationCurveFp::GetTWithBisectionMethod(Fp time, Fp4 curveXCoords, Fp& t, Fp& tBottom, Fp& tTop, Fp& diff) {
  for (int i = 0; i < rounds && diff > precision; ++i) {
    t = (tTop + tBottom) * Fp::Point5;
    const Fp x = CubicBezier(curveXCoords, t);
    diff = Fp::Abs(x - time);
    UpdateTLimits(x, time, t, tBottom, tTop);
  }
}

void AnimationCurveFp::GetTWithNewtonMethod(Fp time, Fp4 xCoords, Fp4 curveXCoords, Fp& t, Fp& tBottom, Fp& tTop, Fp& diff) {
  const Fp3 first(3 * (xCoords.y - xCoords.x), 3 * (xCoords.z - xCoords.y), 3 * (xCoords.w - xCoords.z));
  const Fp2 second(2 * (first.y - first.x), 2 * (first.z - first.y));
  const Fp3 slope = MathFp::mul(curveMatrixPrime, first);
  for (int i = 0; i < rounds && diff > precision; ++i) {
    Fp x;
    const Fp next = UseNewtonMethod(curveXCoords, time, t, slope, second, x);
    const Fp newDiff = Fp::Abs(x - time);
    // Gives up with t and diff still at the last accepted step.
    if (next < 0 || next > 1 || newDiff > diff) return;
    diff = newDiff;
    // The limits take the t at which x was measured, so this comes before t moves on.
    UpdateTLimits(x, time, t, tBottom, tTop);
    t = next;
  }
}

Fp AnimationCurveFp::UseNewtonMethod(Fp4 curveCoords, Fp coord, Fp t, Fp3 curvePrimeCoords, Fp2 primePrimeCoords,
                                     Fp& coordAtT) {
  coordAtT = CubicBezier(curveCoords, t);
  const Fp slope = CubicBezier(curvePrimeCoords, t);
  const Fp bend = (Fp::One - t) * primePrimeCoords.x + t * primePrimeCoords.y;
  const Fp off = coordAtT - coord;
  // A Newton step towards the minimum of half the squared error, hence the bend in the divisor.
  return t - off * slope / (off * bend + slope * slope);
}

}  // namespace zarn
