/*
 * Handles UTF-8 text as plain bytes where it can and decodes it where characters matter. Decode is
 * the one place that judges whether a sequence is valid; NextCharacter, the repair and the
 * conversions to UTF-32 and UTF-16 rest on it, and AppendCharacter is its counterpart for writing.
 * Trimming, splitting and Utf16Part return views into the caller's text, which must outlive them.
 * The hex and base64 readers give nullopt for malformed input.
 */
#include "engine/core/text.h"

#include <algorithm>
#include <array>

#include "engine/core/hash.h"

namespace zarn {

std::string_view TrimStart(std::string_view text, std::string_view characters) {
  // When there is nothing but `characters`, the search gives npos, and the minimum turns that into
  // an empty view at the end instead of an exception.
  return text.substr(std::min(text.find_first_not_of(characters), text.size()));
}
std::string_view TrimEnd(std::string_view text, std::string_view characters) {
  // If nothing is left to keep, npos + 1 wraps to 0 and the result is empty.
  return text.substr(0, text.find_last_not_of(characters) + 1);
}
std::string_view Trim(std::string_view text, std::string_view characters) {
  return TrimEnd(TrimStart(text, characters), characters);
}

// `find(position)` gives the next separator, `length` how long one is.
template <class Find>
static std::vector<std::string_view> SplitBy(std::string_view text, size_t length, EmptyPieces empty, Find find) {
  std::vector<std::string_view> pieces;
  for (size_t start = 0;;) {
    // At the last piece `end` is npos; the count is then too large and substr cuts it at the end
    // of the text. With Keep, "a," gives "a" and "", and an empty text gives one empty piece.
    const size_t end = find(start);
    const std::string_view piece = text.substr(start, end - start);
    if (!piece.empty() || empty == EmptyPieces::Keep) pieces.push_back(piece);
    if (end == text.npos) return pieces;
    start = end + length;
  }
}
std::vector<std::string_view> Split(std::string_view text, std::string_view separator, EmptyPieces empty) {
  // An empty separator would be found at every position without moving on, so it counts as never
  // found and the text stays in one piece.
  return SplitBy(text, separator.size(), empty,
                 [&](size_t start) { return separator.empty() ? text.npos : text.find(separator, start); });
}
std::vector<std::string_view> SplitAny(std::string_view text, std::string_view separators, EmptyPieces empty) {
  return SplitBy(text, 1, empty, [&](size_t start) { return text.find_first_of(separators, start); });
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
  // Text that was put in is not searched again, so `to` may contain `from`.
  return from.empty() ? std::string(text) : Join(Split(text, from), to);
}

static std::string MapEach(std::string_view text, char (*change)(char)) {
  std::string result(text);
  std::transform(result.begin(), result.end(), result.begin(), change);
  return result;
}
std::string ToLower(std::string_view text) { return MapEach(text, &ToLower); }
std::string ToUpper(std::string_view text) { return MapEach(text, &ToUpper); }

int CompareIgnoreCase(std::string_view a, std::string_view b) {
  for (size_t i = 0; i < std::min(a.size(), b.size()); ++i) {
    // Compared as unsigned, so bytes from 0x80 up sort after ASCII on every platform. Only the
    // sign of the result has a meaning.
    const int difference = static_cast<uint8_t>(ToUpper(a[i])) - static_cast<uint8_t>(ToUpper(b[i]));
    if (difference != 0) return difference;
  }
  return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
}
bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
  return a.size() == b.size() && CompareIgnoreCase(a, b) == 0;
}
bool StartsWithIgnoreCase(std::string_view text, std::string_view start) {
  // substr cuts at the end, so a text shorter than `start` fails on the size.
  return EqualsIgnoreCase(text.substr(0, start.size()), start);
}
bool EndsWithIgnoreCase(std::string_view text, std::string_view end) {
  // The size is tested first because the subtraction would wrap around for a shorter text.
  return text.size() >= end.size() && EqualsIgnoreCase(text.substr(text.size() - end.size()), end);
}

size_t TextHashIgnoreCase::operator()(std::string_view text) const {
  // FNV-1a over the upper-case bytes. It must fold case through the same ToUpper as
  // EqualsIgnoreCase, or equal keys would get different hashes.
  uint64_t hash = 0xCBF29CE484222325u;
  for (const char c : text) hash = (hash ^ static_cast<uint8_t>(ToUpper(c))) * 0x100000001B3u;
  return hash;
}

// The character at the start of the text, and its length; length 0 when it is broken.
struct Decoded {
  char32_t character;
  size_t length;
};
// The text must not be empty, as its first byte is read unchecked.
static Decoded Decode(std::string_view text) {
  const auto byte = [&](size_t i) { return static_cast<uint8_t>(text[i]); };
  const uint8_t lead = byte(0);
  if (lead < 0x80) return {lead, 1};
  const size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
  // Below 0xC2 are stray continuation bytes and the leads of two-byte forms that are too long for
  // their value; above 0xF4 lies nothing within Unicode. A sequence cut off by the end of the text
  // is broken too.
  if (lead < 0xC2 || lead > 0xF4 || text.size() < length) return {replacementCharacter, 0};
  // Keeps the payload bits of the lead: 5, 4 or 3 for lengths 2, 3 and 4. For E2 82 AC that is
  // 0x2, then 0x82, then 0x20AC.
  char32_t character = lead & (0x7F >> length);
  for (size_t i = 1; i < length; ++i) {
    if ((byte(i) & 0xC0) != 0x80) return {replacementCharacter, 0};
    character = character << 6 | (byte(i) & 0x3F);
  }
  // The smallest character that needs each length, indexed by the length. E0 80 80 decodes to 0,
  // below 0x800, and is refused.
  constexpr std::array<char32_t, 5> smallest{0, 0, 0x80, 0x800, 0x10000};
  const bool isWrong = character < smallest[length] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000);
  return {isWrong ? replacementCharacter : character, isWrong ? 0 : length};
}

char32_t NextCharacter(std::string_view text, size_t& position) {
  const Decoded decoded = Decode(text.substr(position));
  // A broken byte still counts as one, so that loops over a text come to an end. `position` must
  // lie before the end of the text.
  position += std::max<size_t>(decoded.length, 1);
  return decoded.character;
}

static size_t FindBroken(std::string_view text, size_t position) {
  while (position < text.size()) {
    // ASCII needs no decoding; this is a short cut for the common case.
    if (static_cast<uint8_t>(text[position]) < 0x80) {
      ++position;
      continue;
    }
    const size_t length = Decode(text.substr(position)).length;
    if (length == 0) return position;
    position += length;
  }
  return text.npos;
}

bool IsValidUtf8(std::string_view text) { return FindBroken(text, 0) == text.npos; }

std::string RepairUtf8(std::string text) {
  size_t broken = FindBroken(text, 0);
  if (broken == text.npos) return text;
  std::string result;
  size_t copied = 0;
  for (; broken != text.npos; broken = FindBroken(text, copied)) {
    result.append(text, copied, broken - copied);
    AppendCharacter(result, replacementCharacter);
    // Only one byte is skipped, then the search starts afresh. A cut-off E2 82 therefore becomes
    // two replacement characters.
    copied = broken + 1;
  }
  return result.append(text, copied);
}

void AppendCharacter(std::string& text, char32_t c) {
  // Surrogates and values beyond Unicode have no valid UTF-8 form, so what is appended stays valid
  // whatever comes in.
  if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = replacementCharacter;
  const auto append = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (c < 0x80) return append(c);
  if (c < 0x800) {
    append(0xC0 | c >> 6);
  } else {
    if (c < 0x10000) {
      append(0xE0 | c >> 12);
    } else {
      append(0xF0 | c >> 18);
      append(0x80 | (c >> 12 & 0x3F));
    }
    // Shared by the three- and four-byte forms; the last byte below is shared by the two-byte form
    // as well.
    append(0x80 | (c >> 6 & 0x3F));
  }
  append(0x80 | (c & 0x3F));
}

std::u32string ToUtf32(std::string_view text) {
  std::u32string result;
  for (size_t i = 0; i < text.size();) result += NextCharacter(text, i);
  return result;
}
std::string ToUtf8(std::u32string_view text) {
  std::string result;
  for (const char32_t c : text) AppendCharacter(result, c);
  return result;
}

std::u16string ToUtf16(std::string_view text) {
  std::u16string result;
  for (size_t i = 0; i < text.size();) {
    const char32_t c = NextCharacter(text, i);
    // 0xD7C0 is 0xD800 less 0x40, which takes off the 0x10000 that surrogate pairs leave out.
    // 0x1F600 gives 0xD83D here and 0xDE00 below.
    if (c >= 0x10000) result += static_cast<char16_t>(0xD7C0 + (c >> 10));
    result += static_cast<char16_t>(c >= 0x10000 ? 0xDC00 | (c & 0x3FF) : c);
  }
  return result;
}
std::string ToUtf8(std::u16string_view text) {
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    char32_t c = text[i];
    // Only a high half followed by a low one is joined, and the low one is consumed with it. A
    // lone half goes on to AppendCharacter, which replaces it.
    if (c >= 0xD800 && c < 0xDC00 && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000) {
      c = 0x10000 + ((c - 0xD800) << 10) + (text[++i] - 0xDC00);
    }
    AppendCharacter(result, c);
  }
  return result;
}

size_t Utf16Length(std::string_view text) {
  size_t length = 0;
  for (size_t i = 0; i < text.size();) length += NextCharacter(text, i) >= 0x10000 ? 2 : 1;
  return length;
}

std::string_view Utf16Part(std::string_view text, size_t start, size_t count) {
  size_t units = 0, from = text.size(), to = text.size();
  // Keeps `start + count` from overflowing when the caller asks for everything up to the end.
  const size_t end = count > text.npos - start ? text.npos : start + count;
  for (size_t i = 0; i < text.size();) {
    const size_t first = i;
    const size_t length = NextCharacter(text, i) >= 0x10000 ? 2 : 1;
    // `from` still at the end of the text means that no start was found yet. A start in the middle
    // of a pair moves on to the next character, so half a pair is never returned.
    if (units >= start && from == text.size()) from = first;
    units += length;
    // A character that would pass the end is left out whole. In "a😀b", start 1 and count 2 give
    // the emoji; count 1 gives nothing.
    if (units > end) {
      to = first;
      break;
    }
  }
  return text.substr(from, to > from ? to - from : 0);
}

std::string ToHex(std::span<const uint8_t> bytes) {
  std::string text;
  text.reserve(bytes.size() * 2);
  for (const uint8_t byte : bytes) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

static int HexDigit(char c) {
  const size_t digit = std::string_view("0123456789abcdef").find(ToLower(c));
  return digit == std::string_view::npos ? -1 : static_cast<int>(digit);
}
std::optional<std::vector<uint8_t>> FromHex(std::string_view text) {
  // Two digits make a byte, so an odd length can't be right. An empty text gives an empty list,
  // not nullopt.
  if (text.size() % 2 != 0) return std::nullopt;
  std::vector<uint8_t> bytes;
  for (size_t i = 0; i < text.size(); i += 2) {
    const int high = HexDigit(text[i]), low = HexDigit(text[i + 1]);
    if (high < 0 || low < 0) return std::nullopt;
    bytes.push_back(static_cast<uint8_t>(high << 4 | low));
  }
  return bytes;
}

static constexpr std::string_view base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string ToBase64(std::span<const uint8_t> bytes) {
  std::string text;
  for (size_t i = 0; i < bytes.size(); i += 3) {
    const auto byte = [&](size_t offset) { return i + offset < bytes.size() ? uint32_t{bytes[i + offset]} : 0; };
    const uint32_t group = byte(0) << 16 | byte(1) << 8 | byte(2);
    // One byte more than was read, in digits: 1, 2 or 3 bytes give 2, 3 or 4 digits, and '=' fills
    // up the four. The single byte 0x4D becomes "TQ==".
    const size_t digits = std::min<size_t>(bytes.size() - i, 3) + 1;
    for (size_t d = 0; d < 4; ++d) text += d < digits ? base64Digits[group >> (18 - 6 * d) & 63] : '=';
  }
  return text;
}

std::optional<std::vector<uint8_t>> FromBase64(std::string_view text) {
  if (text.size() % 4 != 0) return std::nullopt;
  // At most two are taken off; any further '=' is no digit and fails below.
  for (int i = 0; i < 2 && text.ends_with('='); ++i) text.remove_suffix(1);
  std::vector<uint8_t> bytes;
  uint32_t group = 0;
  int bits = 0;
  for (const char c : text) {
    const size_t digit = base64Digits.find(c);
    if (digit == base64Digits.npos) return std::nullopt;
    // Old bits fall off the top of `group`; that does no harm, since fewer than 8 unread bits are
    // ever carried over.
    group = group << 6 | static_cast<uint32_t>(digit);
    bits += 6;
    if (bits < 8) continue;
    bits -= 8;
    // The cast keeps the lowest 8 bits after the shift. For "TQ==" the digits 19 and 16 make 1232
    // with 12 bits; shifted by 4 that is 77, or 0x4D. The 4 bits left over are dropped unchecked.
    bytes.push_back(static_cast<uint8_t>(group >> bits));
  }
  return bytes;
}

}  // namespace zarn
