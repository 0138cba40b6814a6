#include <cmath>
#include <cstdio>

#include "fixed/fail.h"
#include "fixed/fp.h"

// The elementary functions. The order of their steps is a part of them: rounding and saturation make
// results depend on it.
namespace zarn::Detmath::FixedPoint {

namespace {

constexpr int32_t tableSize = 4096;

int64_t Interpolate(const int64_t (&table)[tableSize], Fp angle, bool flip) {
  const Fp index = Fp::FastMul(angle, Fp::RawFp(Fp::LUT_INDEX_SCALE));
  const Fp rounded = Fp::Round(index);
  const Fp rest = Fp::FastSub(index, rounded);
  const auto i = static_cast<int32_t>(rounded);
  const int64_t nearest = table[flip ? tableSize - 1 - i : i];
  const int32_t next = flip ? tableSize - 1 - i - Fp::Sign(rest) : i + Fp::Sign(rest);
  if (next < 0 || next >= tableSize) return nearest;
  const int64_t delta = Fp::FastMul(rest, Fp::FastAbs(Fp::RawFp(nearest - table[next]))).value;
  return flip ? nearest - delta : nearest + delta;
}

// The angle modulo each of ever smaller multiples of pi, the last of which is 2 pi. Each step is left with
// less than twice the next multiple, or a little more, so subtracting is quicker than dividing.
int64_t Reduce(int64_t angle) {
  if (angle > -Fp::PI_TIMES_2 && angle < Fp::PI_TIMES_2) return angle;
  for (int i = 0; i <= 28; ++i) {
    const int64_t multiple = Fp::REDUCTION_PI >> i;
    while (angle >= multiple) angle -= multiple;
    while (angle <= -multiple) angle += multiple;
  }
  return angle;
}

// For angles from outside: those of Sin and Tan always lie in the tables.
Fp InTable(Fp angle) {
  if (angle.value < 0 || angle.value > Fp::PI_OVER_2) {
    Fail(FixedFault::OutOfRange, "No quarter turn has the angle " + angle.ToString());
  }
  return angle;
}

}  // namespace

int64_t Fp::InterpolateWithSinLUT(Fp angle, bool flipIndex) { return Interpolate(SinLUT, InTable(angle), flipIndex); }
int64_t Fp::InterpolateWithTanLUT(Fp angle, bool flipIndex) { return Interpolate(TanLUT, InTable(angle), flipIndex); }

// To the first quarter turn.
int64_t Fp::ClampSinValue(int64_t angle, bool& flipHorizontal, bool& flipVertical) {
  int64_t clamped = Reduce(angle);
  if (angle < 0) clamped += PI_TIMES_2;
  flipVertical = clamped >= PI;
  while (clamped >= PI) clamped -= PI;
  flipHorizontal = clamped >= PI_OVER_2;
  return flipHorizontal ? clamped - PI_OVER_2 : clamped;
}

Fp Fp::Sqrt(Fp x) {
  if (x.value < 0) return NaN;
  // The nearest integer to the root of raw * 2^32. The hardware's root is off by 1 at most, so what is left of the
  // square fits into 64 bits, whatever is lost above them.
  auto root = static_cast<int64_t>(std::sqrt(static_cast<double>(x.value)) * 65536.0);
  auto rest = static_cast<int64_t>((static_cast<uint64_t>(x.value) << 32) -
                                   static_cast<uint64_t>(root) * static_cast<uint64_t>(root));
  if (rest < 0) {
    --root;
    rest += 2 * root + 1;
  } else if (rest > 2 * root) {
    rest -= 2 * root + 1;
    ++root;
  }
  return RawFp(rest > root ? root + 1 : root);
}

Fp Fp::Sin(Fp x) {
  bool flipHorizontal, flipVertical;
  const int64_t angle = ClampSinValue(x.value, flipHorizontal, flipVertical);
  const int64_t value = Interpolate(SinLUT, RawFp(angle), flipHorizontal);
  return RawFp(flipVertical ? -value : value);
}

Fp Fp::Cos(Fp x) { return Sin(RawFp(x.value + (x.value > 0 ? -(PI + PI_OVER_2) : PI_OVER_2))); }

Fp Fp::Tan(Fp x) {
  int64_t angle = x.value % PI;
  bool flip = angle < 0;
  if (flip) angle = -angle;
  if (angle > PI_OVER_2) {
    flip = !flip;
    angle = 2 * PI_OVER_2 - angle;
  }
  const int64_t value = Interpolate(TanLUT, RawFp(angle), false);
  return RawFp(flip ? -value : value);
}

Fp Fp::Atan2(Fp y, Fp x) {
  if (x.value == 0) return y.value > 0 ? PiOver2 : y.value == 0 ? Zero : -PiOver2;
  const Fp z = y / x;
  const Fp zz = z * z;
  const Fp d = atan2Constant * zz + One;
  if (d.value >= MAXVALUE) return y.value < 0 ? -PiOver2 : PiOver2;
  if (Abs(z) < One) {
    const Fp a = z / d;
    if (x.value >= 0) return a;
    return y.value < 0 ? a - Pi : a + Pi;
  }
  const Fp a = PiOver2 - z / (zz + atan2Constant);
  return y.value < 0 ? a - Pi : a;
}

Fp Fp::Pow2(Fp x) {
  if (x.value == 0) return One;
  const bool isNegative = x.value < 0;
  const Fp size = isNegative ? -x : x;
  if (size == One) return isNegative ? Point5 : Two;
  if (size.value >= LOG2MAX) return isNegative ? One / MaxValue : MaxValue;
  if (size.value <= LOG2MIN) return isNegative ? MaxValue : Zero;
  const Fp fraction = RawFp(static_cast<int64_t>(FractionalPart(size)));
  Fp sum = One, term = One;
  for (int n = 1; term.value != 0; ++n) {
    term = FastMul(FastMul(fraction, term), Ln2) / n;
    sum += term;
  }
  const Fp result = RawFp(sum.value << (size.value >> 32 & 63));
  return isNegative ? One / result : result;
}

Fp Fp::Log2(Fp x) {
  if (x.value <= 0) {
    char raw[20];
    std::snprintf(raw, sizeof raw, "%llX", static_cast<unsigned long long>(x.value));
    Fail(FixedFault::OutOfRange, "Non-positive " + std::string(raw) + "(" + x.ToString() + ") value passed to Ln");
  }
  auto rest = static_cast<uint64_t>(x.value);
  int64_t result = 0;
  for (; rest < uint64_t{ONE}; rest <<= 1) result -= ONE;
  for (; rest >= uint64_t{TWO}; rest >>= 1) result += ONE;
  for (int64_t bit = ONE >> 1; bit != 0; bit >>= 1) {
    rest = static_cast<uint64_t>(FastMul(RawFp(static_cast<int64_t>(rest)), RawFp(static_cast<int64_t>(rest))).value);
    if (rest < uint64_t{TWO}) continue;
    rest >>= 1;
    result += bit;
  }
  return RawFp(result);
}

Fp Fp::Pow(Fp base, Fp exponent) {
  if (base == One || exponent.value == 0) return One;
  if (base.value == 0) return exponent.value < 0 ? NaN : Zero;
  return Pow2(exponent * Log2(base));
}

}  // namespace zarn::Detmath::FixedPoint
