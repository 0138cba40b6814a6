#include <cmath>
#include <cstdio>
#include <stdexcept>

#include "fixed/fp.h"
#include "fixed/trig_tables.h"

// The elementary functions. The order of their steps is a part of them: rounding and saturation make
// results depend on it.
namespace zarn::Detmath::FixedPoint {

namespace {

constexpr int64_t tableSize = 4096;
constexpr Fp indexScale = Fp::RawFp(11196799214375);        // table steps per radian
constexpr int64_t reductionPi = 7244019458077122842;        // 2^29 times pi

int64_t Interpolate(const int64_t (&table)[tableSize], int64_t angle, bool flip) {
  const Fp index = Fp::FastMul(Fp::RawFp(angle), indexScale);
  const Fp rounded = Fp::Round(index);
  const Fp rest = Fp::FastSub(index, rounded);
  const int64_t i = rounded.value >> 32;
  const int64_t nearest = table[flip ? tableSize - 1 - i : i];
  const int64_t next = flip ? tableSize - 1 - i - Fp::Sign(rest) : i + Fp::Sign(rest);
  if (next < 0 || next >= tableSize) return nearest;
  const int64_t delta = Fp::FastMul(rest, Fp::FastAbs(Fp::RawFp(nearest - table[next]))).value;
  return flip ? nearest - delta : nearest + delta;
}

// An angle modulo 2 pi, by ever smaller multiples of pi. The smallest is 2 pi: below it nothing changes.
int64_t Reduce(int64_t angle) {
  if (angle > -Fp::PI_TIMES_2 && angle < Fp::PI_TIMES_2) return angle;
  for (int i = 0; i <= 28; ++i) angle %= reductionPi >> i;
  return angle;
}

}  // namespace

Fp Fp::Sqrt(Fp x) {
  if (x.value < 0) return NaN;
  // The nearest integer to the root of raw * 2^32; the hardware's root is off by a little.
  const unsigned __int128 wide = static_cast<unsigned __int128>(x.value) << 32;
  auto root = static_cast<uint64_t>(std::sqrt(static_cast<double>(x.value)) * 65536.0);
  const auto square = [](uint64_t r) { return static_cast<unsigned __int128>(r) * r; };
  while (square(root) > wide) --root;
  while (square(root + 1) <= wide) ++root;
  if (wide - square(root) > root) ++root;
  return RawFp(static_cast<int64_t>(root));
}

Fp Fp::Sin(Fp x) {
  int64_t angle = Reduce(x.value);
  if (x.value < 0) angle += PI_TIMES_2;
  bool isNegative = false;
  while (angle >= PI) {
    isNegative = true;
    angle -= PI;
  }
  const bool flip = angle >= PI_OVER_2;
  if (flip) angle -= PI_OVER_2;
  const int64_t value = Interpolate(SinLUT, angle, flip);
  return RawFp(isNegative ? -value : value);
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
  const int64_t value = Interpolate(TanLUT, angle, false);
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
    throw std::out_of_range("Non-positive " + std::string(raw) + "(" + x.ToString() + ") value passed to Ln");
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
