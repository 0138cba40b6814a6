#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

// Conversions between kinds of numbers that are defined for every value. A plain cast of a float that is
// out of range is undefined, and so is a division of integers by 0.

namespace zarn {

// The nearest value that T can hold; NaN becomes 0.
template <std::integral T, std::floating_point F> constexpr T Saturate(F value) {
  // 2^digits is exact in every float type, the largest integer is not.
  constexpr F limit = static_cast<F>(uint64_t{1} << (std::numeric_limits<T>::digits - 1)) * 2;
  if (value != value) return 0;
  if (value >= limit) return std::numeric_limits<T>::max();
  if (value <= (std::is_signed_v<T> ? -limit : F{0})) return std::numeric_limits<T>::min();
  return static_cast<T>(value);
}
template <std::integral T, std::integral F> constexpr T Saturate(F value) {
  if (std::in_range<T>(value)) return static_cast<T>(value);
  return value < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

// Each rounding to an integer, saturating. For a float result take std::floor, std::ceil, std::round
// (halves away from zero) and std::nearbyint (halves to even).
template <std::integral T = int32_t> T Floor(double value) { return Saturate<T>(std::floor(value)); }
template <std::integral T = int32_t> T Ceil(double value) { return Saturate<T>(std::ceil(value)); }
template <std::integral T = int32_t> T RoundHalfEven(double value) { return Saturate<T>(std::nearbyint(value)); }
template <std::integral T = int32_t> T RoundHalfAwayFromZero(double value) { return Saturate<T>(std::round(value)); }
// The conversion of stored parameters: as Saturate, but infinity becomes the smallest number.
constexpr int32_t TruncToInt32(double value) {
  if (value == std::numeric_limits<double>::infinity()) return std::numeric_limits<int32_t>::min();
  return Saturate<int32_t>(value);
}

// Quotient and remainder towards zero, 0 where the divisor is 0.
template <std::integral A, std::integral B> constexpr auto Div(A a, B b) {
  using T = std::common_type_t<A, B>;
  if (b == 0) return T{0};
  if constexpr (std::is_signed_v<T>) {
    if (static_cast<T>(b) == -1) return static_cast<T>(T{0} - static_cast<T>(a));  // wraps for the smallest number
  }
  return static_cast<T>(static_cast<T>(a) / static_cast<T>(b));
}
template <std::integral A, std::integral B> constexpr auto Mod(A a, B b) {
  using T = std::common_type_t<A, B>;
  if (b == 0) return T{0};
  if constexpr (std::is_signed_v<T>) {
    if (static_cast<T>(b) == -1) return T{0};
  }
  return static_cast<T>(static_cast<T>(a) % static_cast<T>(b));
}

// The number that the whole text holds, with an optional sign and white space around it; none for other
// texts and for integers out of range. Always with a decimal point, whatever the locale.
template <std::integral T> std::optional<T> ParseNumber(std::string_view text, int base = 10);
template <std::floating_point T> std::optional<T> ParseNumber(std::string_view text);

inline std::optional<int32_t> ParseInt(std::string_view text) { return ParseNumber<int32_t>(text); }
inline std::optional<int64_t> ParseLong(std::string_view text) { return ParseNumber<int64_t>(text); }
inline std::optional<float> ParseFloat(std::string_view text) { return ParseNumber<float>(text); }
inline std::optional<double> ParseDouble(std::string_view text) { return ParseNumber<double>(text); }

}  // namespace zarn
