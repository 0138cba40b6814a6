/*
 * Keeps a binary heap in a vector: the children of index i lie at 2i+1 and 2i+2, its parent at
 * (i-1)/2 rounded down. Push lifts a new item with _Up; Pop and Remove put the last item into the
 * gap and restore the order from there. What an item is compared by must not change while it is
 * queued.
 */
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/core/error.h"

namespace zarn::Moxa::Modules::Coroutine {

// A heap with the smallest element at the front. Equal ones come in an order that depends on every push,
// pop and removal before, always in the same way.
template <class T> class PriorityQueue {
 public:
  using CompareFunction = std::function<float(const T& a, const T& b)>;  // below 0: a comes first

  explicit PriorityQueue(CompareFunction compare) : _compare(std::move(compare)) {
    if (!_compare) throw ArgumentError("compare");
  }

  bool Empty() const { return _data.empty(); }
  int32_t Size() const { return static_cast<int32_t>(_data.size()); }
  T Peek() const { return Empty() ? T() : _data.front(); }

  void Push(T item) {
    _data.push_back(std::move(item));
    _Up(_data.size() - 1);
  }
  T Pop() {
    if (Empty()) throw InvalidOperationError("PriorityQueue is empty!");
    std::swap(_data.front(), _data.back());
    T first = std::move(_data.back());
    _data.pop_back();
    _Down(0);
    return first;
  }
  bool Remove(const T& item) {
    for (size_t i = 0; i < _data.size(); ++i) {
      if (!(_data[i] == item)) continue;
      std::swap(_data[i], _data.back());
      _data.pop_back();
      // The moved item may come from another branch and be smaller than its new parent: removing
      // 11 from [1, 10, 2, 11, 12, 3] puts 3 below 10, so it has to rise. If the last item itself
      // was removed, i equals the size and nothing moves.
      if (i > 0 && i < _data.size() && IsBefore(i, (i - 1) / 2)) _Up(i);
      else _Down(i);
      return true;
    }
    return false;
  }

 private:
  bool IsBefore(size_t a, size_t b) const { return _compare(_data[a], _data[b]) < 0; }
  void _Up(size_t index) {
    while (index > 0 && IsBefore(index, (index - 1) / 2)) {
      std::swap(_data[index], _data[(index - 1) / 2]);
      index = (index - 1) / 2;
    }
  }
  void _Down(size_t index) {
    for (;;) {
      size_t first = index;
      for (const size_t child : {index * 2 + 1, index * 2 + 2}) {
        if (child < _data.size() && IsBefore(child, first)) first = child;
      }
      if (first == index) return;
      std::swap(_data[index], _data[first]);
      index = first;
    }
  }

  std::vector<T> _data;
  const CompareFunction _compare;
};

}  // namespace zarn::Moxa::Modules::Coroutine
