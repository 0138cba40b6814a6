#pragma once

#include <string_view>

namespace zarn {

// Where this room reports what it can't throw. Filled by the log at start-up.
inline void (*reportFixedError)(std::string_view message) = nullptr;

}  // namespace zarn
