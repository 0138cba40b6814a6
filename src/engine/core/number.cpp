/*
 * Parses text into numbers with std::from_chars, after Digits has cut what that function refuses.
 * The whole text must be used up, so "12x" gives none. Integers out of range give none too, while
 * floats turn into 0 or infinity, with IsBelowOne telling which.
 */
#include "engine/core/number.h"

#include <algorithm>
#include <charconv>

#include "engine/core/text.h"

namespace zarn {
namespace {

// Without white space and plus sign, which from_chars doesn't know.
std::string_view Digits(std::string_view text) {
  text = Trim(text);
  // The plus stays in front of a minus, so that "+-5" fails instead of being read as -5.
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  return text;
}

// Tells a number that is too close to 0 from one that is too large.
bool IsBelowOne(std::string_view text) {
  // Adds the exponent to the distance from the first nonzero digit to the point. "0.001e-400"
  // gives 1 - 4 - 400 = -403, so it is tiny; "1e400" gives 1 - 0 + 400 = 401, so it is huge.
  const size_t e = text.find_first_of("eE");
  const std::string_view digits = text.substr(0, e);
  int64_t exponent = 0;
  // An exponent too long even for 64 bits counts as a million in the direction of its sign.
  if (e != text.npos) exponent = ParseNumber<int64_t>(text.substr(e + 1)).value_or(text[e + 1] == '-' ? -1000000 : 1000000);
  const size_t point = std::min(digits.find('.'), digits.size());
  return static_cast<int64_t>(point) - static_cast<int64_t>(digits.find_first_of("123456789")) + exponent <= 0;
}

}  // namespace

template <std::integral T> std::optional<T> ParseNumber(std::string_view text, int base) {
  text = Digits(text);
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, base);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

template <std::floating_point T> std::optional<T> ParseNumber(std::string_view text) {
  text = Digits(text);
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (end != text.data() + text.size() || error == std::errc::invalid_argument) return std::nullopt;
  if (error == std::errc::result_out_of_range) {
    value = IsBelowOne(text) ? T{0} : std::numeric_limits<T>::infinity();
    // The sign is put back by hand, also on zero: "-1e-400" becomes -0.0.
    if (text[0] == '-') value = -value;
  }
  return value;
}

// The templates are defined only in this file, so a number type missing from this list fails to
// link.
template std::optional<int8_t> ParseNumber(std::string_view, int);
template std::optional<int16_t> ParseNumber(std::string_view, int);
template std::optional<int32_t> ParseNumber(std::string_view, int);
template std::optional<int64_t> ParseNumber(std::string_view, int);
template std::optional<uint8_t> ParseNumber(std::string_view, int);
template std::optional<uint16_t> ParseNumber(std::string_view, int);
template std::optional<uint32_t> ParseNumber(std::string_view, int);
template std::optional<uint64_t> ParseNumber(std::string_view, int);
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

}  // namespace zarn
