#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/marks.h"

namespace zarn {

// The last so many of a row of things, the oldest first.
template <class T> class HIDDEN RingBuffer {
 public:
  // With overflow a new one takes the place of the oldest when there is no room; without it that is an error.
  explicit RingBuffer(int32_t capacity = 4, bool overflow = false)
      : buffer(static_cast<size_t>(std::max(capacity, 1))), allowOverflow(overflow) {}

  int32_t Capacity() const { return static_cast<int32_t>(buffer.size()); }
  int32_t Count() const { return size; }
  int32_t Size() const { return size; }
  bool AllowOverflow() const { return allowOverflow; }

  void Put(T item) {
    if (size == Capacity()) {
      if (!allowOverflow) throw InvalidOperationError("The RingBuffer is full");
      head = Next(head);
      --size;
    }
    buffer[Slot(size)] = std::move(item);
    ++size;
  }
  void Add(T item) { Put(std::move(item)); }
  T PopHead() {
    if (size == 0) throw InvalidOperationError("Buffer is empty.");
    T oldest = buffer[head];
    head = Next(head);
    --size;
    return oldest;
  }
  const T& GetFromHead(int32_t index) const {
    if (index < 0 || index >= size) {
      throw InvalidOperationError(Format("RingBuffer index error: index={0} should be [0,{1})", index, size));
    }
    return buffer[Slot(index)];
  }
  bool Contains(const T& item) const { return IndexOf(item) < size; }
  void CopyTo(std::vector<T>& array, size_t start) const {
    for (int32_t i = 0; i < size; ++i) array.at(start + static_cast<size_t>(i)) = buffer[Slot(i)];
  }
  // Takes away the oldest that is equal. The capacity stays.
  bool Remove(const T& item) {
    const int32_t found = IndexOf(item);
    if (found == size) return false;
    for (int32_t i = found; i + 1 < size; ++i) buffer[Slot(i)] = std::move(buffer[Slot(i + 1)]);
    --size;
    return true;
  }
  void Clear() {
    std::fill(buffer.begin(), buffer.end(), T());
    head = 0;
    size = 0;
  }

 private:
  int32_t IndexOf(const T& item) const {
    int32_t i = 0;
    while (i < size && !(item == buffer[Slot(i)])) ++i;
    return i;
  }
  size_t Slot(int32_t index) const { return (head + static_cast<size_t>(index)) % buffer.size(); }
  size_t Next(size_t slot) const { return (slot + 1) % buffer.size(); }

  std::vector<T> buffer;
  size_t head = 0;
  int32_t size = 0;
  bool allowOverflow;
};

}  // namespace zarn
