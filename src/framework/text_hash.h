#pragma once

#include <cstdint>
#include <string_view>

#include "engine/core/text.h"
#include "framework/format_constants.h"

namespace zarn::Moxa {

// Of a UTF-16 unit, the low byte counts.
constexpr uint32_t AddToHash(uint32_t state, char16_t unit) {
  return (state ^ (unit & 0xFF)) * FormatConstants::textHashMultiplier;
}

// Slashes may be left out.
inline uint32_t CalculateHash(std::string_view text, bool withSlashes = true) {
  uint32_t state = FormatConstants::textHashSeed;
  for (const char16_t unit : ToUtf16(text)) {
    if (withSlashes || (unit != u'/' && unit != u'\\')) state = AddToHash(state, unit);
  }
  return AddToHash(state, 0);
}

}  // namespace zarn::Moxa
