#pragma once

#include <cstddef>

namespace zarn {

// How many objects there are that a pointer has pointed to: what grows from game to game is a leak.
size_t CountLivingObjects();

}  // namespace zarn
