#pragma once

#include <cstdint>
#include <string_view>

#include "engine/core/text.h"
#include "framework/format_constants.h"

namespace zarn::Moxa {

// The low byte of each UTF-16 unit counts. Slashes may be left out.
inline uint32_t CalculateHash(std::string_view text, bool withSlashes = true) {
  uint32_t state = FormatConstants::textHashSeed;
  for (const char16_t unit : ToUtf16(text)) {
    if (!withSlashes && (unit == u'/' || unit == u'\\')) continue;
    state = (state ^ (unit & 0xFF)) * FormatConstants::textHashMultiplier;
  }
  return state * FormatConstants::textHashMultiplier;
}

}  // namespace zarn::Moxa
