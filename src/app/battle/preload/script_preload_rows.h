#pragma once

#include <array>
#include <string_view>

namespace zarn {

// What functions of scripts may spawn: for those that actions call, triggers, buffs, and classes of single actors.
extern const std::array<std::string_view, 4> scriptPreloadRows;

}  // namespace zarn
