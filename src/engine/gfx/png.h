#pragma once

#include <span>
#include <string>

#include "engine/gfx/color.h"

namespace zarn {

// The bytes of a PNG file; the pixels begin with the lowest row, as everywhere.
std::string EncodePng(std::span<const Color32> pixels, int width);

}  // namespace zarn
