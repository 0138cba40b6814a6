#pragma once

#include <cstdlib>
#include <new>

// Counts what a test program takes from the heap. For one source file of it, which leaves its tests out where
// COUNTS_ALLOCATIONS isn't defined: the address checks have an operator of their own.

#if !__has_feature(address_sanitizer)
#define COUNTS_ALLOCATIONS

inline int allocations = 0;

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size > 0 ? size : 1)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

#endif
