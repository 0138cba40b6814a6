#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace zarn::Analysis {

// A text of fixed capacity that is written anew again and again without allocating. Lengths are in UTF-16
// units. What doesn't fit raises an error, or is dropped when the buffer was made to ignore that.
class MutableString {
 public:
  static constexpr int32_t MAX_DECIMALS = 2;

  explicit MutableString(int32_t size, bool ignoreOverflow = false) : MutableString(size, u'\0', ignoreOverflow) {}
  MutableString(int32_t size, char16_t fillChar, bool ignoreOverflow = false);

  int32_t Length() const { return m_Pos; }
  void SetLength(int32_t length) { m_Pos = length; }
  int32_t Capacity() const { return static_cast<int32_t>(m_valueStr.size()); }
  const std::u16string& CurrentRaw() const { return m_valueStr; }
  char16_t DefaultPadChar = u'0';

  MutableString& Append(char16_t character);
  MutableString& Append(std::u16string_view text);
  MutableString& Append(std::string_view ascii);
  MutableString& Append(const char16_t* text) { return Append(std::u16string_view(text)); }
  MutableString& Append(const char* ascii) { return Append(std::string_view(ascii)); }
  // Nothing when the text has no such part.
  MutableString& Append(std::u16string_view text, int32_t index, int32_t count);
  MutableString& Append(bool value) { return Append(value ? "True" : "False"); }
  // Padded between the sign and the digits.
  MutableString& Append(int32_t value, int32_t pad = 0) { return Append(value, pad, DefaultPadChar); }
  MutableString& Append(int32_t value, int32_t pad, char16_t padChar) { return Append(int64_t{value}, pad, padChar); }
  MutableString& Append(uint32_t value, int32_t pad = 0) { return Append(uint64_t{value}, pad, DefaultPadChar); }
  MutableString& Append(uint32_t value, int32_t pad, char16_t padChar) { return Append(uint64_t{value}, pad, padChar); }
  MutableString& Append(int64_t value, int32_t pad = 0) { return Append(value, pad, DefaultPadChar); }
  MutableString& Append(int64_t value, int32_t pad, char16_t padChar);
  MutableString& Append(uint64_t value, int32_t pad = 0) { return Append(value, pad, DefaultPadChar); }
  MutableString& Append(uint64_t value, int32_t pad, char16_t padChar) { return AppendInteger(value, false, pad, padChar); }
  MutableString& Append(float value, int32_t decimals = MAX_DECIMALS, int32_t pad = 0) {
    return Append(value, decimals, pad, DefaultPadChar);
  }
  MutableString& Append(float value, int32_t decimals, int32_t pad, char16_t padChar);

  // The whole buffer, with NULs behind the text; empty when nothing was written. The next text begins at 0.
  const std::u16string& Finalize();

 private:
  enum class What { Character, Characters, Text };

  bool HasRoom(int32_t count, What what) const;
  MutableString& AppendInteger(uint64_t magnitude, bool isNegative, int32_t pad, char16_t padChar);
  // Writes backwards from `end` and gives the place of the first digit.
  int32_t WriteDigits(int32_t end, uint64_t value, int32_t count);
  void WriteFront(int32_t end, int32_t start, bool isNegative, char16_t padChar);

  std::u16string m_valueStr;
  int32_t m_Pos = 0;
  const bool dontThrow;
};

}  // namespace zarn::Analysis
