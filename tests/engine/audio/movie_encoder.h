#pragma once

#include <functional>
#include <string>

namespace zarn {

// A small Theora movie of 25 frames a second, with a key frame every 8 frames. `light` gives the brightness of a place in
// a frame, from 0 to 255.
std::string EncodeMovie(int width, int height, int frames, bool hasAlpha,
                        const std::function<int(int frame, int x, int y)>& light);

}  // namespace zarn
