#pragma once

#include <algorithm>
#include <cstdint>
#include <span>

#include "engine/core/error.h"

namespace zarn::NetModule {

// A view of a part of an array. It never owns the elements; many slices may view one array. Indices count
// from the slice's start, negative ones from its end.
template <class T> class Slice {
 public:
  std::span<T> BaseArray;
  int32_t To = 0;
  int32_t From = 0;

  static Slice Make(std::span<T> array) { return Make(array, 0, static_cast<int32_t>(array.size())); }
  static Slice Make(std::span<T> array, int32_t from) { return Make(array, from, static_cast<int32_t>(array.size())); }
  static Slice Make(std::span<T> array, int32_t from, int32_t to) {
    Slice whole;
    whole.BaseArray = array;
    whole.Reset();
    return whole.Cut(from, to);
  }

  int32_t Length() const { return To - From; }

  T Get(int32_t index) const { return BaseArray[Position(index)]; }
  void Set(int32_t index, T value) const { BaseArray[Position(index)] = value; }

  Slice Cut(int32_t from) const { return Cut(from, Length()); }
  Slice Cut(int32_t from, int32_t to) const {
    if (from < 0) from += Length();
    if (to < 0) to += Length();
    if (from < 0 || from > to || to > Length()) ThrowIndex(from < 0 || from > Length() ? from : to, Count());
    Slice part = *this;
    part.To = From + to;
    part.From = From + from;
    return part;
  }

  void Reset() {
    From = 0;
    To = static_cast<int32_t>(BaseArray.size());
  }

  // Copies as many elements as both have room for, and returns how many.
  int32_t CopyTo(const Slice& destination) const {
    const int32_t count = std::min(Length(), destination.Length());
    std::copy_n(begin(), count, destination.begin());
    return count;
  }

  auto begin() const { return BaseArray.begin() + From; }
  auto end() const { return BaseArray.begin() + To; }
  operator std::span<const T>() const { return BaseArray.subspan(static_cast<size_t>(From), Count()); }

 private:
  size_t Count() const { return static_cast<size_t>(Length()); }
  size_t Position(int32_t index) const {
    const int32_t wanted = index < 0 ? index + Length() : index;
    if (wanted < 0 || wanted >= Length()) ThrowIndex(index, Count());
    return static_cast<size_t>(From + wanted);
  }
};

}  // namespace zarn::NetModule
