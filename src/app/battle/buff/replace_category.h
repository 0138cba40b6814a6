#pragma once

#include <string>
#include <utility>

#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "engine/core/object.h"

namespace zarn {

// Names that others take the place of, the oldest pair first. One step only: a replacement isn't replaced again.
// Nobody knows who added a pair, so removing one takes away all that are equal.
template <class T> class ReplaceCategory {
 public:
  using Name = T;

  PROPERTY int32_t Count() const { return pairs.Count(); }
  std::pair<T, T>& operator[](int32_t index) { return pairs[index]; }
  void Clear() { pairs.clear(); }
  void RemoveAt(int32_t index) { pairs.RemoveAt(index); }
  void AddItem(const T& oriName, const T& repName) { pairs.emplace_back(oriName, repName); }
  void RemoveItem(const T& oriName, const T& repName) { std::erase(pairs, std::pair(oriName, repName)); }
  void RemoveKey(const T& oriName) {
    std::erase_if(pairs, [&](const auto& item) { return item.first == oriName; });
  }
  bool TryReplace(T& name) const {
    for (const auto& [oriName, repName] : pairs) {
      if (!(oriName == name)) continue;
      name = repName;
      return true;
    }
    return false;
  }

 private:
  List<std::pair<T, T>> pairs;
};

// As scripts know them.
class NameReplaceCategory : public Object, public ReplaceCategory<std::string> {};
class IdReplaceCategory : public Object, public ReplaceCategory<int32_t> {};

}  // namespace zarn
