#pragma once

namespace zarn::Moxa::Odd {

// Other headers only declare it.
struct Later {
  int value = 0;
};

}  // namespace zarn::Moxa::Odd
