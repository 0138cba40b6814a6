#pragma once

#include <compare>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/hash.h"

namespace zarn::Moxa::Asset {

// Names an asset for good, wherever it moves.
struct Guid {
  uint64_t high = 0, low = 0;

  // 32 hexadecimal digits, the high half first. Throws FormatError.
  static Guid Parse(std::string_view digits);
  static Guid OfPath(std::string_view path);  // what the packer gives to the asset of a path
  std::string ToString() const;
  auto operator<=>(const Guid&) const = default;
};

}  // namespace zarn::Moxa::Asset

template <> struct std::hash<zarn::Moxa::Asset::Guid> {
  size_t operator()(const zarn::Moxa::Asset::Guid& guid) const { return zarn::MixHash(guid.high ^ guid.low); }
};
