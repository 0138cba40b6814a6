#pragma once

#include <cstdint>

namespace zarn {

// Another one whenever any object gets or loses one above it, or a component. What somebody has found among the parents
// holds as long as it stays the same.
struct Ancestry {
  static inline uint32_t version = 1;
};

}  // namespace zarn
