#pragma once

#include <array>
#include <chrono>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/core/marks.h"
#include "engine/core/type_slot.h"

namespace zarn {

// Fills a pattern with values: Format("{0:F2} of {1}", 0.5, "HP") gives "0.50 of HP". {0,5} and {0,-5} pad to
// five characters on the left and right, {{ and }} stand for braces. The text is the same in every locale.
// It never throws: patterns come from authored data, and a wrong one comes back as it is.
//
//   numbers    F2 1234.50   N1 1,234.5   D3 007   X8 0000BEEF (x: lower case)   P0 50 %   G or none: shortest
//              0.00 1.50    #.## 1.5     #,##0 1,234   0 B 512 B   0% 50%
//   times      yyyy MM dd HH mm ss fff and their shorter forms, hh (12 hours), others as they stand
//   durations  d hh mm ss fff; \: or ':' for other characters; none: 01:02:03
//   bool       True, False; enumerations by name
//
// Halves round away from zero. Numbers from scripts are doubles, so D and X take whole doubles too.
//
// A type of your own works when it has `ToString()`, or `ToString(std::string_view code)`; for others
// specialise Formatter.
template <class... A> std::string Format(std::string_view pattern, const A&... values);

// A moment by calendar and clock.
struct CalendarTime {
  int year = 1, month = 1, day = 1;
  int hour = 0, minute = 0, second = 0, nanosecond = 0;
};
CalendarTime ToLocalTime(std::chrono::system_clock::time_point time);
CalendarTime ToUtc(std::chrono::system_clock::time_point time);

// One value under a code, as inside of a pattern.
void AppendFormatted(std::string& out, int64_t value, std::string_view code);
void AppendFormatted(std::string& out, uint64_t value, std::string_view code);
void AppendFormatted(std::string& out, double value, std::string_view code);
void AppendFormatted(std::string& out, float value, std::string_view code);
void AppendFormatted(std::string& out, const CalendarTime& value, std::string_view code);
void AppendFormatted(std::string& out, std::chrono::system_clock::time_point value, std::string_view code);  // local
void AppendFormatted(std::string& out, std::chrono::nanoseconds value, std::string_view code);

template <class T> struct Formatter {
  static void Write(std::string& out, const T& value, std::string_view code) {
    if constexpr (std::same_as<T, bool>) out += value ? "True" : "False";
    else if constexpr (std::same_as<T, char>) out += value;
    else if constexpr (std::integral<T>) WriteInteger(out, value, code);
    else if constexpr (std::is_enum_v<T>) WriteEnum(out, value, code);
    else if constexpr (std::is_pointer_v<T>) out += value == nullptr ? "" : value;
    else if constexpr (std::convertible_to<const T&, std::string_view>) out += std::string_view(value);
    else if constexpr (requires { value.ToString(code); }) out += value.ToString(code);
    else if constexpr (requires { value.ToString(); }) out += value.ToString();
    else AppendFormatted(out, value, code);
  }

 private:
  static void WriteInteger(std::string& out, T value, std::string_view code) {
    const bool isHex = !code.empty() && (code[0] == 'X' || code[0] == 'x');
    if constexpr (std::is_unsigned_v<T>) AppendFormatted(out, uint64_t{value}, code);
    else if (isHex) AppendFormatted(out, uint64_t{static_cast<std::make_unsigned_t<T>>(value)}, code);
    else AppendFormatted(out, int64_t{value}, code);
  }
  static void WriteEnum(std::string& out, T value, std::string_view code) {
    const Type* type = TypeSlot<T>::type;
    if (type == nullptr || !code.empty()) AppendFormatted(out, static_cast<int64_t>(value), code);
    else out += EnumName(*type, static_cast<int64_t>(value));
  }
};

class HIDDEN FormatArgument {
 public:
  template <class T> explicit FormatArgument(const T& value) : value(&value), write(&WriteAs<T>) {}
  void Write(std::string& out, std::string_view code) const { write(out, value, code); }

 private:
  template <class T> static void WriteAs(std::string& out, const void* value, std::string_view code) {
    if constexpr (std::is_array_v<T>) out += static_cast<const char*>(value);
    else Formatter<T>::Write(out, *static_cast<const T*>(value), code);
  }

  const void* value;
  void (*write)(std::string& out, const void* value, std::string_view code);
};

// The same for values that are only known at run time.
std::string FormatWith(std::string_view pattern, std::span<const FormatArgument> values);

template <class... A> std::string Format(std::string_view pattern, const A&... values) {
  const std::array<FormatArgument, sizeof...(A)> arguments{FormatArgument(values)...};
  return FormatWith(pattern, arguments);
}

}  // namespace zarn
