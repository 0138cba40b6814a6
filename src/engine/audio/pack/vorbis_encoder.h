#pragma once

#include <string>

#include "engine/audio/wave.h"

namespace zarn {

// An Ogg Vorbis file with exactly these frames. The same samples always give the same bytes.
std::string EncodeWave(const Samples& samples, float quality = 0.4f);

}  // namespace zarn
