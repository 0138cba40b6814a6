#pragma once

#include <array>

namespace zarn {

// Takes the brightness from a sound, as a closed door does.
class LowPass {
 public:
  void Process(float* stereo, int frames, float highest);  // in hertz

 private:
  std::array<float, 4> kept{};  // two stages of each channel
};

}  // namespace zarn
