#pragma once

#include <array>
#include <cstddef>
#include <initializer_list>

#include "engine/core/error.h"

namespace zarn {

// A list of so many elements at most, which takes nothing from the heap.
template <class T, size_t most> class FixedList {
 public:
  FixedList() = default;
  FixedList(std::initializer_list<T> given) {
    for (const T& element : given) push_back(element);
  }

  void push_back(T element) {
    if (count == most) throw ArgumentError("the list is full");
    elements[count++] = std::move(element);
  }
  size_t size() const { return count; }
  bool empty() const { return count == 0; }
  const T* data() const { return elements.data(); }
  const T* begin() const { return data(); }
  const T* end() const { return data() + count; }
  const T& front() const { return elements[0]; }

 private:
  std::array<T, most> elements{};
  size_t count = 0;
};

}  // namespace zarn
