#pragma once

#include <random>

namespace zarn {

// For what may differ from one machine to the next: pictures, films, seeds. Battles have a generator of their own.
inline std::minstd_rand engineRandom{std::random_device{}()};

}  // namespace zarn
