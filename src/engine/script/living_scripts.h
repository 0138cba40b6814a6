#pragma once

#include <cstddef>

#include "engine/core/marks.h"

namespace zarn {

// What native code still has of scripts. After the end of a game that is nothing.
struct HIDDEN LivingScripts {
  static inline size_t environments = 0;
  static inline size_t values = 0;
};

}  // namespace zarn
