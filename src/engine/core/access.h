#pragma once

#include <concepts>
#include <cstddef>
#include <iterator>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/core/error.h"

// Checked access to the standard containers, which don't check by themselves or throw other errors.
// Lists of our own records are a List (list.h), walked maps an OrderedMap: those check always.

namespace zarn {

[[noreturn]] void ThrowKeyNotFound(std::string_view key);
[[noreturn]] void ThrowDuplicateKey(std::string_view key);

// Keys in messages: texts and numbers as they are, others without a name.
template <class K> std::string KeyText(const K& key) {
  if constexpr (std::convertible_to<K, std::string_view>) return std::string(std::string_view(key));
  else if constexpr (std::is_arithmetic_v<K>) return std::to_string(key);
  else if constexpr (std::is_enum_v<K>) return std::to_string(static_cast<std::underlying_type_t<K>>(key));
  else return "?";
}

template <class Map, class K>
concept MapWithKey = requires(Map& map, const K& key) { map.find(key)->second; };

// The value of a key, or null.
template <class Map, class K>
  requires MapWithKey<Map, K>
auto* Find(Map& map, const K& key) {
  auto found = map.find(key);
  return found == map.end() ? nullptr : &found->second;
}

// The value of a key; throws KeyNotFoundError.
template <class Map, class K>
  requires MapWithKey<Map, K>
auto& At(Map& map, const K& key) {
  auto* value = Find(map, key);
  if (value == nullptr) ThrowKeyNotFound(KeyText(key));
  return *value;
}

// An element of an array, vector or span; throws IndexError. A negative index is too large.
template <class Items>
  requires(!MapWithKey<Items, size_t>)
decltype(auto) At(Items&& items, size_t index) {
  if (index >= std::size(items)) [[unlikely]]
    ThrowIndex(static_cast<long long>(index), std::size(items));
  return items[index];
}

}  // namespace zarn
