#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/audio/wave.h"

namespace zarn {

// An Ogg Vorbis file with exactly these frames. The same samples always give the same bytes.
// Parts that end with these frames are encoded side by side; the file has one after the other.
std::string EncodeWave(const Samples& samples, float quality = 0.4f, std::vector<int64_t> ends = {});

}  // namespace zarn
