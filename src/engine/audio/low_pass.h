#pragma once

#include <array>

#include "engine/audio/wave.h"

namespace zarn {

// Takes the brightness from a sound, as a closed door does.
class LowPass {
 public:
  void Process(Channels channels, int frames, float highest);  // in hertz

 private:
  struct Stages {
    float first = 0, second = 0;
  };
  std::array<Stages, 2> kept;  // of each channel
};

}  // namespace zarn
