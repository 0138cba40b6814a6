#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

#include "fixed/marks.h"

namespace zarn {
namespace Detmath::FixedPoint {

// The named constants: raw name, name, raw value. Each is the exact number cut after the 32nd fraction bit.
#define ZARN_FP_CONSTANTS(EACH) \
  EACH(ONE, One, 4294967296) \
  EACH(TWO, Two, 8589934592) \
  EACH(THREE, Three, 12884901888) \
  EACH(ZERO, Zero, 0) \
  EACH(PI, Pi, 13493037704) \
  EACH(PI_OVER_2, PiOver2, 6746518852) \
  EACH(PI_OVER_3, PiOver3, 4497679234) \
  EACH(PI_OVER_4, PiOver4, 3373259426) \
  EACH(PI_OVER_180, PiOver180, 74961320) \
  EACH(PI_OVER_180_INVERSE, PiOver180Inverse, 246083499207) \
  EACH(PI_TIMES_2, PiTimes2, 26986075409) \
  EACH(E, EFp, 11674931554) \
  EACH(LN_2, Ln2, 2977044471) \
  EACH(LN_10, Ln10, 9889527670) \
  EACH(TWO_POINT_30258509, TwoPoint30258509, 9889527657) \
  EACH(ONE_OVER_3, OneOver3, 1431655765) \
  EACH(ONE_OVER_4, OneOver4, 1073741824) \
  EACH(ONE_OVER_6, OneOver6, 715827882) \
  EACH(ONE_OVER_8, OneOver8, 536870912) \
  EACH(ONE_OVER_12, OneOver12, 357913941) \
  EACH(ONE_OVER_24, OneOver24, 178956970) \
  EACH(ONE_OVER_720, OneOver720, 5965232) \
  EACH(ONE_E_MINUS_5, OneEMinus5, 42949) \
  EACH(ONE_E_MINUS_6, OneEMinus6, 4294) \
  EACH(ONE_E_MINUS_7, OneEMinus7, 429) \
  EACH(ONE_E_MINUS_8, OneEMinus8, 42) \
  EACH(FIVE_E_MINUS_3, FiveEMinus3, 21474836) \
  EACH(POINT_1, Point1, 429496729) \
  EACH(POINT_2, Point2, 858993459) \
  EACH(POINT_3, Point3, 1288490188) \
  EACH(POINT_4, Point4, 1717986918) \
  EACH(POINT_5, Point5, 2147483648) \
  EACH(POINT_01, Point01, 42949672) \
  EACH(POINT_02, Point02, 85899345) \
  EACH(POINT_03, Point03, 128849018) \
  EACH(POINT_04, Point04, 171798691) \
  EACH(POINT_05, Point05, 214748364) \
  EACH(POINT_001, Point001, 4294967) \
  EACH(POINT_002, Point002, 8589934) \
  EACH(POINT_003, Point003, 12884901) \
  EACH(POINT_004, Point004, 17179869) \
  EACH(POINT_005, Point005, 21474836) \
  EACH(POINT_0001, Point0001, 429496) \
  EACH(POINT_0002, Point0002, 858993) \
  EACH(POINT_0003, Point0003, 1288490) \
  EACH(POINT_0004, Point0004, 1717986) \
  EACH(POINT_0005, Point0005, 2147483) \
  EACH(EPSILON, Epsilon, 4294) \
  EACH(POINT_98, Point98, 4209067950) \
  EACH(POINT_9995, Point9995, 4292819812) \
  EACH(POINT_9999, Point9999, 4294537799) \
  EACH(POINT_99999, Point99999, 4294924346)

// The number of all battle logic: a signed 64-bit raw value in Q32.32, so that 1 is 2^32. The ends of the
// range are codes for what is no number. Operators never throw: they saturate to Inf and NegInf.
//
// Every result must be equal in each bit on all devices that play together, oddities included.
struct Fp {
  int64_t value = 0;

  static constexpr int64_t NAN_ = INT64_MAX;  // `NAN` is a macro of the C library
  static constexpr int64_t INF = INT64_MAX - 1;
  static constexpr int64_t MAXVALUE = INT64_MAX - 2;
  static constexpr int64_t MINVALUE = -MAXVALUE;
  static constexpr int64_t NEGINF = -INF;
  static constexpr int64_t LOG2MAX = 133143986176;   // 31
  static constexpr int64_t LOG2MIN = -137438953472;  // -32
  static constexpr int64_t LUT_INDEX_SCALE = 11196799214375;   // table steps per radian
  static constexpr int64_t REDUCTION_PI = 7244019458077122842;  // 2^29 times pi
  static const Fp NaN, Inf, MaxValue, MinValue, NegInf, atan2Constant;
#define EACH(rawName, name, raw) \
  static constexpr int64_t rawName = raw; \
  static const Fp name;
  ZARN_FP_CONSTANTS(EACH)
#undef EACH

  constexpr Fp() = default;
  // From `int` only: other numbers lose bits, so they are converted on purpose.
  template <std::same_as<int> I> constexpr Fp(I n) : value(int64_t{n} << 32) {}
  template <std::integral I>
    requires(!std::same_as<I, int> && !std::same_as<I, bool>)
  constexpr explicit Fp(I n) : value(static_cast<int64_t>(n) << 32) {}
  constexpr explicit Fp(double v)
      : value(v >= 2147483647.0    ? INF
              : v <= -2147483648.0 ? NEGINF
              : v != v             ? 0
                                   : static_cast<int64_t>(v * 4294967296.0)) {}
  constexpr explicit Fp(float v) : Fp(static_cast<double>(v)) {}
  static constexpr Fp RawFp(int64_t raw) {
    Fp result;
    result.value = raw;
    return result;
  }

  constexpr explicit operator int32_t() const { return static_cast<int32_t>(value >> 32); }
  constexpr explicit operator uint32_t() const { return static_cast<uint32_t>(value >> 32); }
  constexpr explicit operator double() const { return static_cast<double>(value) / 4294967296.0; }
  constexpr explicit operator float() const { return static_cast<float>(static_cast<double>(*this)); }

  friend constexpr Fp operator+(Fp a, Fp b) {
    if (AreSmall(a.value, b.value)) [[likely]]
      return RawFp(a.value + b.value);
    return AddSlow(a, b);
  }
  friend constexpr Fp operator-(Fp a, Fp b) {
    if (AreSmall(a.value, b.value)) [[likely]]
      return RawFp(a.value - b.value);
    return SubSlow(a, b);
  }
  friend constexpr Fp operator*(Fp a, Fp b) {
    const __int128 product = static_cast<__int128>(a.value) * b.value;
    const bool fits = static_cast<uint64_t>(static_cast<int64_t>(product >> 64) + (1 << 30)) >> 31 == 0;
    if (fits && AreSmall(a.value, b.value)) [[likely]]
      return RawFp(static_cast<int64_t>(product >> 32));
    return MulSlow(a, b);
  }
  // By a whole number it cuts toward zero, by others it rounds halves away from zero.
  friend constexpr Fp operator/(Fp a, Fp b) {
    if (!AreSmall(a.value, b.value) || b.value == 0) [[unlikely]]
      return DivSlow(a, b);
    return FractionalPart(b) == 0 ? RawFp(a.value / (b.value >> 32)) : Quotient(a.value, b.value);
  }
  friend constexpr Fp operator*(Fp a, int n) {
    int64_t result = 0;
    if (!__builtin_mul_overflow(a.value, n, &result) && AreSmall(a.value, result)) [[likely]]
      return RawFp(result);
    return MulInt(n, a);
  }
  friend constexpr Fp operator*(int n, Fp a) { return a * n; }
  friend constexpr Fp operator/(Fp a, int n) {
    if (AreSmall(a.value) && n != 0) [[likely]]
      return RawFp(a.value / n);
    return DivInt(a, n);
  }
  friend constexpr Fp operator%(Fp a, Fp b) {
    if (b.value == 0) return a;
    if (b.value == -1 || (a.value == MINVALUE && b.value == NEGINF)) return {};
    return RawFp(a.value % b.value);
  }
  friend constexpr Fp operator-(Fp a) { return a.value == NAN_ ? a : RawFp(-a.value); }
  friend constexpr Fp operator+(Fp a) { return a; }

  constexpr Fp& operator+=(Fp b) { return *this = *this + b; }
  constexpr Fp& operator-=(Fp b) { return *this = *this - b; }
  constexpr Fp& operator*=(Fp b) { return *this = *this * b; }
  constexpr Fp& operator/=(Fp b) { return *this = *this / b; }

  friend constexpr bool operator==(Fp a, Fp b) { return a.value == b.value; }
  friend constexpr bool operator<(Fp a, Fp b) { return a.value < b.value && b.value != NAN_; }
  friend constexpr bool operator<=(Fp a, Fp b) { return a.value <= b.value && b.value != NAN_; }
  friend constexpr bool operator>(Fp a, Fp b) { return a.value > b.value && a.value != NAN_; }
  friend constexpr bool operator>=(Fp a, Fp b) { return a.value >= b.value && a.value != NAN_; }

  friend constexpr bool operator==(Fp a, int n) { return a.value == int64_t{n} << 32; }
  constexpr Fp& operator++() { return *this += RawFp(ONE); }
  constexpr Fp& operator--() { return *this -= RawFp(ONE); }

  constexpr bool Equals(Fp other) const { return value == other.value; }
  constexpr int32_t CompareTo(Fp other) const { return (value > other.value) - (value < other.value); }
  constexpr int32_t GetHashCode() const { return static_cast<int32_t>(value) ^ static_cast<int32_t>(value >> 32); }

  static constexpr int32_t Sign(Fp x) { return (x.value > 0) - (x.value < 0); }
  static constexpr int32_t IsInf(int64_t raw) { return (raw == INF) - (raw == NEGINF); }
  static constexpr int32_t IsInf(Fp x) { return IsInf(x.value); }
  static constexpr bool IsNaN(Fp x) { return x.value == NAN_; }
  static constexpr Fp Abs(Fp x) { return x.value == NAN_ ? x : FastAbs(x); }
  static constexpr Fp FastAbs(Fp x) { return RawFp(x.value < 0 ? -x.value : x.value); }
  static constexpr Fp Floor(Fp x) { return RawFp(x.value & ~int64_t{UINT32_MAX}); }
  static constexpr Fp Ceiling(Fp x) { return FractionalPart(x) == 0 ? x : Floor(x) + RawFp(ONE); }
  static constexpr Fp Round(Fp x) {  // halves to the even number
    const uint64_t fraction = FractionalPart(x), half = uint64_t{1} << 31;
    const bool up = fraction > half || (fraction == half && (x.value >> 32 & 1) != 0);
    return up ? Floor(x) + RawFp(ONE) : Floor(x);
  }
  static constexpr uint64_t FractionalPart(Fp x) { return static_cast<uint32_t>(x.value); }
  static constexpr int64_t IntegerPart(Fp x) { return x.value >> 32; }

  // Without codes and saturation: for inner loops whose operands are known to be in range.
  static constexpr Fp FastAdd(Fp a, Fp b) { return RawFp(a.value + b.value); }
  static constexpr Fp FastSub(Fp a, Fp b) { return RawFp(a.value - b.value); }
  static constexpr Fp FastMul(Fp a, Fp b) {
    return RawFp(static_cast<int64_t>(static_cast<__int128>(a.value) * b.value >> 32));
  }
  static constexpr Fp FastMod(Fp a, Fp b) { return b.value == 0 ? a : b.value == -1 ? Fp() : RawFp(a.value % b.value); }
  static constexpr int64_t AddOverflowHelper(int64_t x, int64_t y, bool& overflow) {
    const int64_t sum = x + y;
    overflow |= ((sum ^ x) & ~(x ^ y)) < 0;
    return sum;
  }
  static constexpr bool SignEqual(int64_t x, int64_t y) { return (x ^ y) >= 0; }

  static Fp Sqrt(Fp x);
  static Fp Sin(Fp radians);
  static Fp Cos(Fp radians);
  static Fp Tan(Fp radians);
  static Fp Atan2(Fp y, Fp x);  // a rough approximation, the same everywhere
  static Fp Pow2(Fp x);
  static Fp Log2(Fp x);         // fails for what is not positive
  static Fp Pow(Fp base, Fp exponent);

  // The steps of the functions of angles. The tables span a quarter turn, both ends included.
  HIDDEN static const int64_t SinLUT[4096];
  HIDDEN static const int64_t TanLUT[4096];  // the last entry is Inf
  static int64_t ClampSinValue(int64_t angle, bool& flipHorizontal, bool& flipVertical);
  static int64_t InterpolateWithSinLUT(Fp angle, bool flipIndex);
  static int64_t InterpolateWithTanLUT(Fp angle, bool flipIndex);

  // Reads "-1.25" and "1.25f"; of the fraction nine digits count, and what follows them is ignored.
  static Fp Convert(std::string_view text);
  // Without a code in plain decimals, so that Convert reads it back; else as that code tells, such as "F0".
  std::string ToString(std::string_view code = {}) const;
  std::string ToStringExInfo() const;  // "(NaN)", "(Inf)", "(-Inf)"; empty for ordinary numbers

 private:
  // The full rules, for codes and for what overflows.
  static Fp AddSlow(Fp a, Fp b);
  static Fp SubSlow(Fp a, Fp b);
  static Fp MulSlow(Fp a, Fp b);
  static Fp DivSlow(Fp a, Fp b);
  static Fp MulInt(int32_t n, Fp x);
  static Fp DivInt(Fp x, int32_t n);

  static constexpr uint64_t Magnitude(int64_t raw) { return raw < 0 ? -static_cast<uint64_t>(raw) : raw; }
  static constexpr Fp Quotient(int64_t a, int64_t b) {
    const auto dividend = static_cast<unsigned __int128>(Magnitude(a)) << 33;
    const uint64_t divisor = Magnitude(b);
    if (static_cast<uint64_t>(dividend >> 64) >= divisor) return RawFp(SignEqual(a, b) ? INF : NEGINF);
    const auto size = static_cast<int64_t>((static_cast<uint64_t>(dividend / divisor) + 1) >> 1);
    return RawFp(SignEqual(a, b) ? size : -size);
  }
  // Whether all lie in [-2^62, 2^62), where nothing overflows and no code lives.
  template <class... R> static constexpr bool AreSmall(R... raws) {
    return ((static_cast<uint64_t>(raws) + (uint64_t{1} << 62)) | ...) >> 63 == 0;
  }
};

inline constexpr Fp Fp::NaN = RawFp(NAN_);
inline constexpr Fp Fp::Inf = RawFp(INF);
inline constexpr Fp Fp::MaxValue = RawFp(MAXVALUE);
inline constexpr Fp Fp::MinValue = RawFp(MINVALUE);
inline constexpr Fp Fp::NegInf = RawFp(NEGINF);
inline constexpr Fp Fp::atan2Constant = RawFp(1202590842);
#define EACH(rawName, name, raw) inline constexpr Fp Fp::name = RawFp(rawName);
ZARN_FP_CONSTANTS(EACH)
#undef EACH
#undef ZARN_FP_CONSTANTS

}  // namespace Detmath::FixedPoint
using Detmath::FixedPoint::Fp;
}  // namespace zarn
