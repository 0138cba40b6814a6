#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/json.h"
#include "engine/core/marks.h"

namespace zarn::Plexin {

// Names a kind of device, or one device. In data it is a text: "0079-…" as 8-4-4-4-12 hexadecimal digits.
struct Guid {
  HIDDEN std::array<uint8_t, 16> bytes{};

  // Without or with hyphens; all zeros for anything else.
  static Guid Parse(std::string_view text);
  std::string ToString() const;
  bool IsEmpty() const { return *this == Guid(); }
  bool operator==(const Guid&) const = default;

  HIDDEN void ReadJson(const Json& data) { *this = Parse(data.ToText()); }
  HIDDEN Json WriteJson() const { return ToString(); }
};

}  // namespace zarn::Plexin
