/*
 * Writes text and numbers into a buffer whose size is set once. An Append works out its full
 * length, asks HasRoom and only then writes and advances m_Pos, so what doesn't fit leaves the
 * buffer as it was. Numbers are written from the right: WriteDigits puts the digits in backwards,
 * and WriteFront sets padding and sign before them. Finalize ends a text and moves the position
 * back to 0 for the next one.
 */
#include "host/analysis/mutable_string.h"

#include <algorithm>
#include <cmath>

#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/number.h"

namespace zarn::Analysis {
namespace {

int32_t CountDigits(uint64_t value) {
  int32_t count = 1;
  while (value >= 10) {
    value /= 10;
    ++count;
  }
  return count;
}

}  // namespace

MutableString::MutableString(int32_t size, char16_t fillChar, bool ignoreOverflow) : dontThrow(ignoreOverflow) {
  if (size < 2) throw ArgumentError("Size cannot be 1 or less");
  m_valueStr.assign(static_cast<size_t>(size), fillChar);
}

bool MutableString::HasRoom(int32_t count, What what) const {
  if (count <= Capacity() - m_Pos) return true;
  if (dontThrow) return false;
  if (what == What::Character) throw ArgumentError("Not enough free space to accomodate element!");
  const std::string message = Format("Not enough free space to accomodate {0} elements!", count);
  if (what == What::Characters) throw ArgumentError(message);
  throw ArgumentOutOfRangeError(message);
}

MutableString& MutableString::Append(char16_t character) {
  if (HasRoom(1, What::Character)) m_valueStr[static_cast<size_t>(m_Pos++)] = character;
  return *this;
}

MutableString& MutableString::Append(std::u16string_view text) {
  const auto count = static_cast<int32_t>(text.size());
  // A single unit goes the way of a character, so a lack of room is reported with that message.
  if (count == 1) return Append(text[0]);
  if (count == 0 || !HasRoom(count, What::Characters)) return *this;
  std::copy(text.begin(), text.end(), m_valueStr.begin() + m_Pos);
  m_Pos += count;
  return *this;
}

MutableString& MutableString::Append(std::string_view ascii) {
  const auto count = static_cast<int32_t>(ascii.size());
  if (count == 1) return Append(static_cast<char16_t>(ascii[0]));
  if (count == 0 || !HasRoom(count, What::Text)) return *this;
  std::copy(ascii.begin(), ascii.end(), m_valueStr.begin() + m_Pos);
  m_Pos += count;
  return *this;
}

MutableString& MutableString::Append(std::u16string_view text, int32_t index, int32_t count) {
  // Added in 64 bits, since index + count could overflow int32_t.
  if (index < 0 || count <= 0 || static_cast<int64_t>(text.size()) < int64_t{index} + count) return *this;
  return Append(text.substr(static_cast<size_t>(index), static_cast<size_t>(count)));
}

MutableString& MutableString::Append(int64_t value, int32_t pad, char16_t padChar) {
  const bool isNegative = value < 0;
  const auto bits = static_cast<uint64_t>(value);
  return AppendInteger(isNegative ? 0 - bits : bits, isNegative, pad, padChar);
}

MutableString& MutableString::AppendInteger(uint64_t magnitude, bool isNegative, int32_t pad, char16_t padChar) {
  const int32_t digits = CountDigits(magnitude);
  // pad counts digits without the sign: -42 with pad 5 takes 6 places and, padded with "0", gives
  // "-00042".
  const int32_t length = (isNegative ? 1 : 0) + std::max(digits, pad);
  if (!HasRoom(length, What::Text)) return *this;
  WriteFront(WriteDigits(m_Pos + length, magnitude, digits), m_Pos, isNegative, padChar);
  m_Pos += length;
  return *this;
}

MutableString& MutableString::Append(float value, int32_t decimals, int32_t pad, char16_t padChar) {
  if (std::isnan(value)) return Append("NaN");
  // Room is checked here first, so that a lack of it raises ArgumentOutOfRangeError as for other
  // numbers, not the ArgumentError of the UTF-16 overload.
  if (std::isinf(value)) return HasRoom(2, What::Text) ? Append(value > 0 ? u"+∞" : u"-∞") : *this;

  const int32_t shown = std::clamp(decimals, 0, MAX_DECIMALS);
  const float scale = shown == 0 ? 1.0f : shown == 1 ? 10.0f : 100.0f;
  // Half a unit of the last shown place is added away from zero, and the casts below cut the rest.
  // 1.996 with 2 decimals becomes about 2.001: whole is 2 and scaled is 200, of which only the
  // last two digits are written, giving "2.00".
  const float rounded = value + std::copysign(0.5f / scale, value);
  const bool isNegative = value < 0;
  // Widened before abs, since the magnitude of INT32_MIN doesn't fit int32_t.
  const auto whole = static_cast<uint64_t>(std::abs(int64_t{Saturate<int32_t>(rounded)}));
  if (shown == 0) return AppendInteger(whole, isNegative, pad, padChar);

  const int32_t digits = CountDigits(whole);
  const int32_t length = (isNegative ? 1 : 0) + std::max(digits, pad) + 1 + shown;
  if (!HasRoom(length, What::Text)) return *this;
  // In double, so that large numbers keep their last digits.
  const auto scaled = Saturate<uint64_t>(std::abs(static_cast<double>(rounded)) * scale);
  const int32_t point = WriteDigits(m_Pos + length, scaled, shown) - 1;
  m_valueStr[static_cast<size_t>(point)] = u'.';
  WriteFront(WriteDigits(point, whole, digits), m_Pos, isNegative, padChar);
  m_Pos += length;
  return *this;
}

// Exactly count digits are written: higher ones are cut off and missing ones become 0, so 5 with
// count 2 gives "05".
int32_t MutableString::WriteDigits(int32_t end, uint64_t value, int32_t count) {
  for (int32_t i = 0; i < count; ++i) {
    m_valueStr[static_cast<size_t>(--end)] = static_cast<char16_t>(u'0' + value % 10);
    value /= 10;
  }
  return end;
}

void MutableString::WriteFront(int32_t end, int32_t start, bool isNegative, char16_t padChar) {
  std::fill(m_valueStr.begin() + start, m_valueStr.begin() + end, padChar);
  // Has to follow the fill, which also covers the place kept for the sign.
  if (isNegative) m_valueStr[static_cast<size_t>(start)] = u'-';
}

const std::u16string& MutableString::Finalize() {
  static const std::u16string empty;
  if (m_Pos == 0) return empty;
  std::fill(m_valueStr.begin() + m_Pos, m_valueStr.end(), u'\0');
  // The caller gets the buffer itself, at its full capacity, so the next Append changes what was
  // returned.
  m_Pos = 0;
  return m_valueStr;
}

}  // namespace zarn::Analysis
