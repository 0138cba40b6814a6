#pragma once

#include <array>
#include <cstddef>
#include <memory_resource>
#include <vector>

namespace zarn {

// A list for the time of one walk. Short ones take nothing from the heap.
template <class T> class ShortList {
 public:
  ShortList() = default;
  ShortList(const ShortList&) = delete;
  ShortList& operator=(const ShortList&) = delete;

  std::pmr::vector<T>& operator*() { return elements; }
  std::pmr::vector<T>* operator->() { return &elements; }

 private:
  std::array<std::byte, 1024> buffer;
  std::pmr::monotonic_buffer_resource memory{buffer.data(), buffer.size()};
  std::pmr::vector<T> elements{&memory};
};

}  // namespace zarn
