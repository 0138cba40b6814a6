#include "engine/core/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <ctime>

#include "engine/core/number.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

// A number by its decimal digits: 0.digits × 10^point.
struct Decimal {
  bool isNegative = false;
  std::string digits;
  int point = 0;

  // To so many places; halves away from zero.
  void Round(int places) {
    const int kept = point + places;
    if (kept >= static_cast<int>(digits.size())) return;
    const bool up = kept >= 0 && digits[static_cast<size_t>(kept)] >= '5';
    digits.resize(static_cast<size_t>(std::max(kept, 0)));
    if (up) Increment();
    while (!digits.empty() && digits.back() == '0') digits.pop_back();
  }
  void ScaleBy(int power) { point += power; }
  bool IsZero() const { return digits.empty(); }

  // The digit that stands so many places before the point (0: the ones) or behind it (-1: the tenths).
  char At(int place) const {
    const int index = point - 1 - place;
    return index >= 0 && index < static_cast<int>(digits.size()) ? digits[static_cast<size_t>(index)] : '0';
  }
  int Places() const { return std::max(static_cast<int>(digits.size()) - point, 0); }

 private:
  void Increment() {
    size_t i = digits.size();
    while (i > 0 && digits[i - 1] == '9') digits[--i] = '0';
    if (i > 0) {
      ++digits[i - 1];
    } else {
      digits.insert(digits.begin(), '1');
      ++point;
    }
  }
};

Decimal ToDecimal(uint64_t value, bool isNegative) {
  Decimal decimal{isNegative, std::to_string(value), 0};
  decimal.point = value == 0 ? 0 : static_cast<int>(decimal.digits.size());
  decimal.digits.resize(decimal.digits.find_last_not_of('0') + 1);
  return decimal;
}

template <std::floating_point F> Decimal ToDecimal(F value) {
  char text[64];
  const char* end = std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific).ptr;
  const std::string_view written(text, static_cast<size_t>(end - text));
  const size_t e = written.find('e');
  Decimal decimal{std::signbit(value), std::string(1, written[0]), ParseInt(written.substr(e + 1)).value_or(0) + 1};
  if (e > 2) decimal.digits += written.substr(2, e - 2);
  return value == 0 ? Decimal{decimal.isNegative, "", 0} : decimal;
}

void AppendInteger(std::string& out, const Decimal& value, int least, bool isGrouped) {
  for (int place = std::max(value.point, least) - 1; place >= 0; --place) {
    out += value.At(place);
    if (isGrouped && place > 0 && place % 3 == 0) out += ',';
  }
}

void AppendFixed(std::string& out, Decimal value, int places, bool isGrouped) {
  value.Round(places);
  if (value.isNegative && !value.IsZero()) out += '-';
  AppendInteger(out, value, 1, isGrouped);
  if (places > 0) out += '.';
  for (int place = 1; place <= places; ++place) out += value.At(-place);
}

// Shortest digits that read back as the same number; with an exponent only when very large or small.
void AppendGeneral(std::string& out, const Decimal& value) {
  const int exponent = value.point - 1;
  if (value.IsZero() || (exponent >= -5 && exponent < 15)) return AppendFixed(out, value, value.Places(), false);
  if (value.isNegative) out += '-';
  out += value.digits[0];
  if (value.digits.size() > 1) out += '.';
  out.append(value.digits, 1);
  out += exponent < 0 ? "E-" : "E+";
  if (std::abs(exponent) < 10) out += '0';
  out += std::to_string(std::abs(exponent));
}

// A picture of the number: 0 is a digit, # one that may be missing, everything else stands for itself.
struct Picture {
  int wholeDigits = 0, leastWhole = 0;
  int places = 0, leastPlaces = 0;
  bool isGrouped = false;
  bool isPercent = false;

  explicit Picture(std::string_view code) {
    bool isBehindPoint = false;
    for (const char c : code) {
      if (c == '.') isBehindPoint = true;
      else if (c == '%') isPercent = true;
      else if (c == ',') isGrouped = wholeDigits > 0;
      else if (c != '0' && c != '#') continue;
      else if (isBehindPoint) CountPlace(c);
      else CountWhole(c);
    }
  }
  bool HasDigits() const { return wholeDigits + places > 0; }

 private:
  void CountWhole(char c) {
    ++wholeDigits;
    if (c == '0' || leastWhole > 0) ++leastWhole;
  }
  void CountPlace(char c) {
    ++places;
    if (c == '0') leastPlaces = places;
  }
};

void AppendPicture(std::string& out, Decimal value, std::string_view code) {
  const Picture picture(code);
  if (!picture.HasDigits()) return AppendGeneral(out, value);
  if (picture.isPercent) value.ScaleBy(2);
  value.Round(picture.places);
  if (value.isNegative && !value.IsZero()) out += '-';

  bool isWholeWritten = false;
  const int places = std::max(picture.leastPlaces, value.Places());
  int place = 0;
  for (const char c : code) {
    if (c == '0' || c == '#') {
      if (!isWholeWritten) {
        if (picture.wholeDigits > 0) AppendInteger(out, value, picture.leastWhole, picture.isGrouped);
        isWholeWritten = true;
        if (picture.wholeDigits > 0) continue;
      }
      if (place < 0 && -place <= places) out += value.At(place);
      if (place < 0) --place;
    } else if (c == '.') {
      isWholeWritten = true;
      place = -1;
      if (places > 0) out += '.';
    } else if (c != ',') {
      out += c;
    }
  }
}

// "F2" is the letter F and the number 2.
struct NumberCode {
  char letter = 0;
  int precision = -1;

  explicit NumberCode(std::string_view code) {
    if (code.empty() || code.size() > 3) return;
    const std::optional<int> number = ParseInt(code.substr(1));
    if (code.size() > 1 && !number) return;
    letter = ToUpper(code[0]);
    precision = number.value_or(-1);
  }
  int Or(int usual) const { return precision < 0 ? usual : precision; }
};

void AppendNumber(std::string& out, const Decimal& value, std::string_view code) {
  const NumberCode parsed(code);
  switch (parsed.letter) {
    case 'F': return AppendFixed(out, value, parsed.Or(2), false);
    case 'N': return AppendFixed(out, value, parsed.Or(2), true);
    case 'P': {
      Decimal percent = value;
      percent.ScaleBy(2);
      AppendFixed(out, percent, parsed.Or(2), true);
      out += " %";
      return;
    }
    case 'D': {
      if (value.isNegative && !value.IsZero()) out += '-';
      return AppendInteger(out, value, parsed.Or(1), false);
    }
    default: return AppendPicture(out, value, code);
  }
}

bool AppendHex(std::string& out, uint64_t value, std::string_view code) {
  const NumberCode parsed(code);
  if (parsed.letter != 'X') return false;
  char text[16];
  const char* end = std::to_chars(text, text + sizeof text, value, 16).ptr;
  const size_t length = static_cast<size_t>(end - text);
  out.append(static_cast<size_t>(std::max(parsed.Or(1) - static_cast<int>(length), 0)), '0');
  for (size_t i = 0; i < length; ++i) out += code[0] == 'X' ? ToUpper(text[i]) : text[i];
  return true;
}

template <std::floating_point F> void AppendFloat(std::string& out, F value, std::string_view code) {
  if (std::isnan(value)) {
    out += "NaN";
  } else if (std::isinf(value)) {
    out += value < 0 ? "-Infinity" : "Infinity";
  } else {
    const char letter = NumberCode(code).letter;
    if (letter == 'X' || letter == 'D') return AppendFormatted(out, Saturate<int64_t>(value), code);
    AppendNumber(out, ToDecimal(value), code);
  }
}

void AppendPadded(std::string& out, int64_t value, size_t length) {
  const std::string digits = std::to_string(value);
  if (digits.size() < length) out.append(length - digits.size(), '0');
  out += digits;
}

void AppendFraction(std::string& out, int64_t nanoseconds, size_t length) {
  std::string digits;
  AppendPadded(digits, nanoseconds, 9);
  out.append(digits, 0, length);
}

// Walks a code for times: `write(letter, count)` for each run of a letter that it knows.
template <class Write> void WalkTimeCode(std::string& out, std::string_view code, std::string_view letters, Write write) {
  for (size_t i = 0; i < code.size();) {
    const char c = code[i];
    if (c == '\\' && i + 1 < code.size()) {
      out += code[i + 1];
      i += 2;
    } else if (c == '\'') {
      const size_t end = std::min(code.find('\'', i + 1), code.size());
      out += code.substr(i + 1, end - i - 1);
      i = end + 1;
    } else if (letters.find(c) != letters.npos) {
      const size_t end = std::min(code.find_first_not_of(c, i), code.size());
      write(c, end - i);
      i = end;
    } else {
      out += c;
      ++i;
    }
  }
}

CalendarTime ToCalendarTime(std::chrono::system_clock::time_point time, std::tm* (*convert)(const std::time_t*, std::tm*)) {
  const auto second = std::chrono::floor<std::chrono::seconds>(time);
  const std::time_t seconds = std::chrono::system_clock::to_time_t(second);
  std::tm parts{};
  convert(&seconds, &parts);
  const auto rest = std::chrono::duration_cast<std::chrono::nanoseconds>(time - second);
  return {parts.tm_year + 1900,          parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min, parts.tm_sec,
          static_cast<int>(rest.count())};
}

// Reads "0,-5:F2}" and moves behind the brace. False when it is no such thing.
struct Placeholder {
  size_t index = 0;
  int width = 0;
  std::string_view code;

  bool Read(std::string_view pattern, size_t& position) {
    const size_t end = pattern.find('}', position);
    if (end == pattern.npos) return false;
    const std::string_view inside = pattern.substr(position, end - position);
    position = end + 1;
    const size_t colon = inside.find(':');
    if (colon != inside.npos) code = inside.substr(colon + 1);
    const std::string_view head = inside.substr(0, colon);
    const size_t comma = head.find(',');
    const std::optional<uint32_t> number = ParseNumber<uint32_t>(head.substr(0, comma));
    if (!number) return false;
    index = *number;
    if (comma == head.npos) return true;
    const std::optional<int> parsedWidth = ParseInt(head.substr(comma + 1));
    width = parsedWidth.value_or(0);
    return parsedWidth && std::abs(width) <= 1000;
  }
};

}  // namespace

CalendarTime ToLocalTime(std::chrono::system_clock::time_point time) { return ToCalendarTime(time, &localtime_r); }
CalendarTime ToUtc(std::chrono::system_clock::time_point time) { return ToCalendarTime(time, &gmtime_r); }

void AppendFormatted(std::string& out, int64_t value, std::string_view code) {
  const uint64_t bits = static_cast<uint64_t>(value);
  if (code.empty()) out += std::to_string(value);
  else if (!AppendHex(out, bits, code)) AppendNumber(out, ToDecimal(value < 0 ? 0 - bits : bits, value < 0), code);
}

void AppendFormatted(std::string& out, uint64_t value, std::string_view code) {
  if (code.empty()) out += std::to_string(value);
  else if (!AppendHex(out, value, code)) AppendNumber(out, ToDecimal(value, false), code);
}

void AppendFormatted(std::string& out, double value, std::string_view code) { AppendFloat(out, value, code); }
void AppendFormatted(std::string& out, float value, std::string_view code) { AppendFloat(out, value, code); }

void AppendFormatted(std::string& out, const CalendarTime& value, std::string_view code) {
  if (code.empty()) code = "yyyy-MM-dd HH:mm:ss";
  WalkTimeCode(out, code, "yMdHhmsf", [&](char letter, size_t count) {
    switch (letter) {
      case 'y': return AppendPadded(out, count < 4 ? value.year % 100 : value.year, count);
      case 'M': return AppendPadded(out, value.month, count);
      case 'd': return AppendPadded(out, value.day, count);
      case 'H': return AppendPadded(out, value.hour, count);
      case 'h': return AppendPadded(out, (value.hour + 11) % 12 + 1, count);
      case 'm': return AppendPadded(out, value.minute, count);
      case 's': return AppendPadded(out, value.second, count);
      default: return AppendFraction(out, value.nanosecond, count);
    }
  });
}

void AppendFormatted(std::string& out, std::chrono::system_clock::time_point value, std::string_view code) {
  AppendFormatted(out, ToLocalTime(value), code);
}

void AppendFormatted(std::string& out, std::chrono::nanoseconds value, std::string_view code) {
  const int64_t total = value.count();
  const uint64_t size = total < 0 ? 0 - static_cast<uint64_t>(total) : static_cast<uint64_t>(total);
  const int64_t fraction = static_cast<int64_t>(size % 1'000'000'000);
  const int64_t seconds = static_cast<int64_t>(size / 1'000'000'000);
  if (code.empty()) {
    if (total < 0) out += '-';
    code =
        seconds >= 86400 ? (fraction ? "d.hh:mm:ss.fffffff" : "d.hh:mm:ss") : (fraction ? "hh:mm:ss.fffffff" : "hh:mm:ss");
  }
  WalkTimeCode(out, code, "dhmsf", [&](char letter, size_t count) {
    switch (letter) {
      case 'd': return AppendPadded(out, seconds / 86400, count);
      case 'h': return AppendPadded(out, seconds / 3600 % 24, count);
      case 'm': return AppendPadded(out, seconds / 60 % 60, count);
      case 's': return AppendPadded(out, seconds % 60, count);
      default: return AppendFraction(out, fraction, count);
    }
  });
}

std::string FormatWith(std::string_view pattern, std::span<const FormatArgument> values) {
  std::string out;
  for (size_t i = 0; i < pattern.size();) {
    const char c = pattern[i++];
    if (c != '{' && c != '}') {
      out += c;
    } else if (i < pattern.size() && pattern[i] == c) {
      out += c;
      ++i;
    } else {
      Placeholder placeholder;
      if (c == '}' || !placeholder.Read(pattern, i) || placeholder.index >= values.size()) return std::string(pattern);
      const size_t start = out.size();
      values[placeholder.index].Write(out, placeholder.code);
      const size_t length = placeholder.width == 0 ? 0 : Utf16Length(std::string_view(out).substr(start));
      const size_t width = static_cast<size_t>(std::abs(placeholder.width));
      if (length < width) out.insert(placeholder.width > 0 ? start : out.size(), width - length, ' ');
    }
  }
  return out;
}

}  // namespace zarn
