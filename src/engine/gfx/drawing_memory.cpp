/*
 * Makes one memory pool at the first call, meant for blocks of up to 256 KiB, and shares it.
 */
#include "engine/gfx/drawing_memory.h"

namespace zarn {

std::pmr::memory_resource& DrawingMemory() {
  constexpr std::pmr::pool_options options{.max_blocks_per_chunk = 64, .largest_required_pool_block = 1 << 18};
  static auto* memory = new std::pmr::unsynchronized_pool_resource(options);  // outlives every user
  return *memory;
}

}  // namespace zarn
