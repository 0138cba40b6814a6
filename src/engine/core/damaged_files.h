#pragma once

#include <string>

#include "engine/core/event.h"

namespace zarn {

// Files of the game that are missing, can't be read, or aren't what was written. Whoever meets one reports it and does
// without; the program decides what becomes of the game.
struct DamagedFiles {
  static inline Event<const std::string&> Found;

  static void Report(const std::string& file, const std::string& reason);
};

}  // namespace zarn
