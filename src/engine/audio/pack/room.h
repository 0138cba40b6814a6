#pragma once

#include <vector>

namespace zarn {

// Adds what walls throw back to pairs of left and right; after `echo` milliseconds it has lost 60 dB.
void AddRoom(std::vector<float>& stereo, float share, int echo);

}  // namespace zarn
