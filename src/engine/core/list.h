#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

#include "engine/core/error.h"

namespace zarn {

// A std::vector whose elements are reached with a check: a wrong index throws IndexError, and the battle
// goes on. Every list of the game is one; std::vector is for buffers and for code that proves its indices.
//
// A list that may change while it is walked is walked by index, the size read again at each step.
template <class T> class List : public std::vector<T> {
  using Base = std::vector<T>;

 public:
  using Base::Base;
  List(const Base& elements) : Base(elements) {}
  List(Base&& elements) : Base(std::move(elements)) {}

  // Signed indices may be passed as they are: a negative one is too large.
  typename Base::reference operator[](size_t index) {
    Check(index);
    return Base::operator[](index);
  }
  typename Base::const_reference operator[](size_t index) const {
    Check(index);
    return Base::operator[](index);
  }
  typename Base::reference at(size_t index) { return (*this)[index]; }
  typename Base::const_reference at(size_t index) const { return (*this)[index]; }
  typename Base::reference front() { return (*this)[0]; }
  typename Base::const_reference front() const { return (*this)[0]; }
  typename Base::reference back() { return (*this)[this->size() - 1]; }
  typename Base::const_reference back() const { return (*this)[this->size() - 1]; }
  void pop_back() { RemoveAt(this->size() - 1); }

  int Count() const { return static_cast<int>(this->size()); }
  template <class U> int IndexOf(const U& element) const {  // -1 when it is not here
    auto found = std::find(this->begin(), this->end(), element);
    return found == this->end() ? -1 : static_cast<int>(found - this->begin());
  }
  template <class U> bool Contains(const U& element) const { return IndexOf(element) >= 0; }
  // Removes the first one that is equal; false when there is none.
  template <class U> bool Remove(const U& element) {
    const int index = IndexOf(element);
    if (index >= 0) RemoveAt(static_cast<size_t>(index));
    return index >= 0;
  }
  void RemoveAt(size_t index) {
    Check(index);
    this->erase(this->begin() + static_cast<ptrdiff_t>(index));
  }

 private:
  void Check(size_t index) const {
    if (index >= this->size()) [[unlikely]]
      ThrowIndex(static_cast<long long>(index), this->size());
  }
};

}  // namespace zarn
