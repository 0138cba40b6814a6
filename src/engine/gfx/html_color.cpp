/*
 * Turns colour text into a Color, either by looking up a name in a fixed table or by reading the
 * hexadecimal digits after a #. Both ways end in a 32-bit number with red in the highest byte and
 * alpha in the lowest, which is then split into channels. Text that fits neither form gives no
 * value.
 */
#include "engine/gfx/html_color.h"

#include <array>
#include <string>
#include <utility>

#include "engine/core/number.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

constexpr std::array<std::pair<std::string_view, uint32_t>, 22> names{{
    {"red", 0xff0000ff},       {"cyan", 0x00ffffff},    {"blue", 0x0000ffff},   {"darkblue", 0x0000a0ff},
    {"lightblue", 0xadd8e6ff}, {"purple", 0x800080ff},  {"yellow", 0xffff00ff}, {"lime", 0x00ff00ff},
    {"fuchsia", 0xff00ffff},   {"white", 0xffffffff},   {"silver", 0xc0c0c0ff}, {"grey", 0x808080ff},
    {"black", 0x000000ff},     {"orange", 0xffa500ff},  {"brown", 0xa52a2aff},  {"maroon", 0x800000ff},
    {"green", 0x008000ff},     {"olive", 0x808000ff},   {"navy", 0x000080ff},   {"teal", 0x008080ff},
    {"aqua", 0x00ffffff},      {"magenta", 0xff00ffff},
}};

// Each cast keeps the lowest byte of the shifted number, so 0xffa500ff gives 255, 165, 0 and 255.
Color FromRgba(uint32_t rgba) {
  return Color32(static_cast<uint8_t>(rgba >> 24), static_cast<uint8_t>(rgba >> 16), static_cast<uint8_t>(rgba >> 8),
                 static_cast<uint8_t>(rgba));
}

}  // namespace

std::optional<Color> ParseHtmlColor(std::string_view text) {
  if (!text.starts_with('#')) {
    for (const auto& [name, rgba] : names) {
      if (EqualsIgnoreCase(name, text)) return FromRgba(rgba);
    }
    return std::nullopt;
  }
  std::string digits(text.substr(1));
  if (digits.size() == 3 || digits.size() == 4) {
    std::string doubled;
    // Short forms repeat each digit: f80 becomes ff8800, which then gets ff as its alpha.
    for (const char digit : digits) doubled.append(2, digit);
    digits = doubled;
  }
  if (digits.size() == 6) digits += "ff";
  // Eight hexadecimal digits just fill a uint32_t; other lengths are refused before parsing.
  const std::optional<uint32_t> rgba = digits.size() == 8 ? ParseNumber<uint32_t>(digits, 16) : std::nullopt;
  return rgba ? std::optional(FromRgba(*rgba)) : std::nullopt;
}

}  // namespace zarn
