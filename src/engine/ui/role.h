#pragma once

#include <cstddef>
#include <typeinfo>
#include <unordered_map>

#include "engine/scene/component.h"

namespace zarn {

// The same as dynamic_cast<T*>(&component), for code that asks thousands of components in a frame: the answer
// is found once for each class.
template <class T> T* RoleOf(Component& component) {
  constexpr std::ptrdiff_t none = PTRDIFF_MIN;
  static std::unordered_map<const std::type_info*, std::ptrdiff_t> ways;
  const std::type_info* type = &typeid(component);
  auto way = ways.find(type);
  char* const from = reinterpret_cast<char*>(&component);
  if (way == ways.end()) {
    T* role = dynamic_cast<T*>(&component);
    way = ways.emplace(type, role != nullptr ? reinterpret_cast<char*>(role) - from : none).first;
  }
  return way->second != none ? reinterpret_cast<T*>(from + way->second) : nullptr;
}

}  // namespace zarn
