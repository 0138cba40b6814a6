#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/pointers.h"

namespace zarn {

// Objects that are used again, the last one first. Whoever works on one holds a Ref meanwhile: what somebody
// still holds is not given out again, so a buff that ends inside its own update can't become another one there.
template <class T> class HIDDEN RefPool {
 public:
  template <class Make> Ref<T> Take(const Make& make) {
    for (size_t i = idle.size(); i-- > 0;) {
      if (idle[i].Get() != nullptr && idle[i]->IsShared()) continue;
      Ref<T> taken = std::move(idle[i]);
      idle.erase(idle.begin() + static_cast<ptrdiff_t>(i));
      return taken;
    }
    return make();
  }
  Ref<T> Take() {
    return Take([] { return MakeRef<T>(); });
  }
  // Once is enough: two users would share it otherwise.
  void Give(const Ref<T>& object) {
    if (std::find(idle.begin(), idle.end(), object) == idle.end()) idle.push_back(object);
  }
  void Clear() { idle.clear(); }

 private:
  std::vector<Ref<T>> idle;
};

}  // namespace zarn
