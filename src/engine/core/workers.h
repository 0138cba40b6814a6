#pragma once

namespace zarn {

// Without workers, what MainLoop would give them is done inside the call: every run of a program is then the same.
struct Workers {
  static inline bool areUsed = true;
};

}  // namespace zarn
