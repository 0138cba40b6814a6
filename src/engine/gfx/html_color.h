#pragma once

#include <optional>
#include <string_view>

#include "engine/gfx/color.h"

namespace zarn {

// "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or a name, in any case.
std::optional<Color> ParseHtmlColor(std::string_view text);

}  // namespace zarn
