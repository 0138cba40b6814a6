#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Texts are UTF-8 in std::string. Nothing here depends on a locale. Letters without regard to case are
// those of ASCII: names, paths and keys.

namespace zarn {

// ---- Pieces of a text. Views stay valid as long as the text they were made from.

inline constexpr std::string_view whiteSpace = " \t\n\v\f\r";

std::string_view TrimStart(std::string_view text, std::string_view characters = whiteSpace);
std::string_view TrimEnd(std::string_view text, std::string_view characters = whiteSpace);
std::string_view Trim(std::string_view text, std::string_view characters = whiteSpace);

// A text without the separator is one piece, also when it is empty.
enum class EmptyPieces : uint8_t { Keep, Drop };
std::vector<std::string_view> Split(std::string_view text, std::string_view separator, EmptyPieces = EmptyPieces::Keep);
std::vector<std::string_view> SplitAny(std::string_view text, std::string_view separators, EmptyPieces = EmptyPieces::Keep);

template <class Range> std::string Join(const Range& pieces, std::string_view separator) {
  std::string text;
  bool isFirst = true;
  for (const auto& piece : pieces) {
    if (!isFirst) text += separator;
    text += piece;
    isFirst = false;
  }
  return text;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to);

// ---- Case

constexpr char ToLower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }
constexpr char ToUpper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; }
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
// Below 0, 0 or above 0, as std::string_view::compare does where case counts.
int CompareIgnoreCase(std::string_view a, std::string_view b);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);
bool StartsWithIgnoreCase(std::string_view text, std::string_view start);
bool EndsWithIgnoreCase(std::string_view text, std::string_view end);

// ---- UTF-8 and UTF-16. A broken byte reads as U+FFFD, and so does half a surrogate pair.

inline constexpr char32_t replacementCharacter = 0xFFFD;

bool IsValidUtf8(std::string_view text);
// With U+FFFD in place of whatever is broken. For texts from outside: messages refuse broken ones.
std::string RepairUtf8(std::string text);

// Reads the character at `position`, which must be inside the text, and moves on behind it.
char32_t NextCharacter(std::string_view text, size_t& position);
void AppendCharacter(std::string& text, char32_t character);
std::u32string ToUtf32(std::string_view text);
std::string ToUtf8(std::u32string_view text);
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// The length in UTF-16 units, and parts of a text counted in them. A cut inside a surrogate pair leaves
// out the whole character.
size_t Utf16Length(std::string_view text);
std::string_view Utf16Part(std::string_view text, size_t start, size_t count = std::string_view::npos);

// ---- Bytes as text

std::string ToHex(std::span<const uint8_t> bytes);  // lower case
std::optional<std::vector<uint8_t>> FromHex(std::string_view text);
std::string ToBase64(std::span<const uint8_t> bytes);
std::optional<std::vector<uint8_t>> FromBase64(std::string_view text);
inline std::span<const uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}
inline std::string_view AsText(std::span<const uint8_t> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}  // namespace zarn
