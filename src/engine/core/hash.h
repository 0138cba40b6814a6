#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/core/text.h"

// Hashes for the keys of maps. Text keys are found by any kind of text, without building a std::string:
//
//   std::unordered_map<std::string, int, TextHash, std::equal_to<>> map;
//   map.find(std::string_view("a"));

namespace zarn {

struct TextHash {
  using is_transparent = void;
  size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

// For keys whose case doesn't matter: file names, asset paths.
struct TextHashIgnoreCase {
  using is_transparent = void;
  size_t operator()(std::string_view text) const;
};
struct TextEqualIgnoreCase {
  using is_transparent = void;
  bool operator()(std::string_view a, std::string_view b) const { return EqualsIgnoreCase(a, b); }
};

template <class K> using KeyHash = std::conditional_t<std::is_same_v<K, std::string>, TextHash, std::hash<K>>;
template <class K> using KeyEqual = std::conditional_t<std::is_same_v<K, std::string>, std::equal_to<>, std::equal_to<K>>;

// Spreads hashes that are plain numbers over all bits.
constexpr size_t MixHash(size_t hash) {
  const uint64_t mixed = uint64_t{hash} * 0x9E3779B97F4A7C15u;
  return mixed ^ (mixed >> 32);
}

}  // namespace zarn
