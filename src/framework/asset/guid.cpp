/*
 * Makes GUIDs from hexadecimal digits or from a path, and writes them as digits again. ToString
 * pads each half to 16 digits, so its result can be parsed back.
 */
#include "framework/asset/guid.h"

#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "framework/format_constants.h"

namespace zarn::Moxa::Asset {

Guid Guid::Parse(std::string_view digits) {
  const auto bytes = FromHex(digits);
  if (!bytes || digits.size() != FormatConstants::guidDigits) throw FormatError("no GUID: " + std::string(digits));
  uint64_t high = 0, low = 0;
  for (const uint8_t byte : *bytes) {
    // The top byte of low moves into high before low takes the new byte, so after 16 bytes the
    // first 8 are in high.
    high = high << 8 | low >> 56;
    low = low << 8 | byte;
  }
  return {high, low};
}

Guid Guid::OfPath(std::string_view path) {
  const auto hash = [&](uint64_t value) {
    // Lower case makes "UI/Icons" and "ui/icons" the same asset. The cast keeps characters above
    // 127 from being extended with sign bits.
    for (const char c : path) value = (value ^ static_cast<uint8_t>(ToLower(c))) * FormatConstants::guidHashMultiplier;
    return value;
  };
  return {hash(FormatConstants::guidHashSeeds[0]), hash(FormatConstants::guidHashSeeds[1])};
}

std::string Guid::ToString() const { return Format("{0:x16}{1:x16}", high, low); }

}  // namespace zarn::Moxa::Asset
