#pragma once

#include <vector>

#include "engine/core/pointers.h"

namespace zarn::Moxa::VFXInterpolator {

class IPoolObj {
 public:
  virtual ~IPoolObj() = default;
  virtual void OnRelease() = 0;  // it goes back
};

// Objects that wait to be used again.
template <class T> class Pool {
 public:
  Pool() { stack.reserve(10); }

  Ref<T> Rent() {
    if (stack.empty()) return MakeRef<T>();
    Ref<T> object = std::move(stack.back());
    stack.pop_back();
    return object;
  }
  void Release(Ref<T> object) {
    if (!object) return;
    object->OnRelease();
    stack.push_back(std::move(object));
  }
  // Lets go of all that are more than so many.
  void Collect(int capacity = 10) {
    while (static_cast<int>(stack.size()) > capacity) stack.pop_back();
  }
  int Count() const { return static_cast<int>(stack.size()); }

 private:
  std::vector<Ref<T>> stack;
};

}  // namespace zarn::Moxa::VFXInterpolator
