#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace zarn {
namespace Detmath::FixedPoint {

// The number of all battle logic: a signed 64-bit raw value in Q32.32, so that 1 is 2^32. The ends of the
// range are codes for what is no number. Operators never throw: they saturate to Inf and NegInf.
//
// Every result must be equal in each bit on all devices that play together, oddities included. The
// operators below are short forms for the common range; the …Slow functions have the full rules.
struct Fp {
  int64_t value = 0;

#define ZARN_FP_RAW(name, raw) static constexpr int64_t name = raw
  ZARN_FP_RAW(NAN_, INT64_MAX);  // `NAN` is a macro of the C library
  ZARN_FP_RAW(INF, INT64_MAX - 1);
  ZARN_FP_RAW(MAXVALUE, INT64_MAX - 2);
  ZARN_FP_RAW(MINVALUE, -(INT64_MAX - 2));
  ZARN_FP_RAW(NEGINF, -(INT64_MAX - 1));
  ZARN_FP_RAW(ONE, int64_t{1} << 32);
#undef ZARN_FP_RAW

  constexpr Fp() = default;
  // From `int` only: other numbers lose bits, so they are converted on purpose.
  template <std::same_as<int> I> constexpr Fp(I n) : value(int64_t{n} << 32) {}
  template <std::integral I> requires(!std::same_as<I, int> && !std::same_as<I, bool>)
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

  static Fp AddSlow(Fp a, Fp b);
  static Fp SubSlow(Fp a, Fp b);
  static Fp MulSlow(Fp a, Fp b);
  static Fp MulInt(int32_t n, Fp x);
  static Fp DivSlow(Fp a, Fp b);
  static Fp DivInt(Fp x, int32_t n);

  friend constexpr Fp operator+(Fp a, Fp b) {
    if (AreSmall(a.value, b.value)) [[likely]] return RawFp(a.value + b.value);
    return AddSlow(a, b);
  }
  friend constexpr Fp operator-(Fp a, Fp b) {
    if (AreSmall(a.value, b.value)) [[likely]] return RawFp(a.value - b.value);
    return SubSlow(a, b);
  }
  friend constexpr Fp operator*(Fp a, Fp b) {
    const __int128 product = static_cast<__int128>(a.value) * b.value >> 32;
    const auto result = static_cast<int64_t>(product);
    if (AreSmall(a.value, b.value, result) && product == result) [[likely]] return RawFp(result);
    return MulSlow(a, b);
  }
  friend Fp operator/(Fp a, Fp b) { return DivSlow(a, b); }
  friend Fp operator*(Fp a, int b) { return MulInt(b, a); }
  friend Fp operator*(int a, Fp b) { return MulInt(a, b); }
  friend Fp operator/(Fp a, int b) { return DivInt(a, b); }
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
  Fp& operator/=(Fp b) { return *this = *this / b; }

  friend constexpr bool operator==(Fp a, Fp b) { return a.value == b.value; }
  friend constexpr bool operator<(Fp a, Fp b) { return a.value < b.value && b.value != NAN_; }
  friend constexpr bool operator<=(Fp a, Fp b) { return a.value <= b.value && b.value != NAN_; }
  friend constexpr bool operator>(Fp a, Fp b) { return a.value > b.value && a.value != NAN_; }
  friend constexpr bool operator>=(Fp a, Fp b) { return a.value >= b.value && a.value != NAN_; }

  static Fp Convert(std::string_view text);
  // In plain decimals, so that Convert reads it back.
  std::string ToString() const;
  std::string ToStringExInfo() const;  // "(NaN)", "(Inf)", "(-Inf)"; empty for ordinary numbers

 private:
  // Whether all lie in [-2^62, 2^62), where nothing overflows and no code lives.
  template <class... R> static constexpr bool AreSmall(R... raws) {
    return ((static_cast<uint64_t>(raws) + (uint64_t{1} << 62)) | ...) >> 63 == 0;
  }
};

}  // namespace Detmath::FixedPoint
using Detmath::FixedPoint::Fp;
}  // namespace zarn
