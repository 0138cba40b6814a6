#pragma once

#include <cstddef>
#include <cstdlib>
#include <new>

// Counts what the program takes from the heap. For one source file of a program.

namespace zarn {
inline size_t allocations = 0;
}

void* operator new(size_t size) {
  ++zarn::allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
