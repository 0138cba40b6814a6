#pragma once

#include <algorithm>
#include <utility>

#include "engine/core/list.h"

namespace zarn {

// Names that others take the place of, the oldest pair first. One step only: a replacement isn't replaced again.
// Nobody knows who added a pair, so removing one takes away all that are equal.
template <class T> class ReplaceCategory : public List<std::pair<T, T>> {
 public:
  void AddItem(const T& oriName, const T& repName) { this->emplace_back(oriName, repName); }
  void RemoveItem(const T& oriName, const T& repName) { std::erase(*this, std::pair(oriName, repName)); }
  void RemoveKey(const T& oriName) {
    std::erase_if(*this, [&](const auto& item) { return item.first == oriName; });
  }
  bool TryReplace(T& name) const {
    for (const auto& [oriName, repName] : *this) {
      if (!(oriName == name)) continue;
      name = repName;
      return true;
    }
    return false;
  }
};

}  // namespace zarn
