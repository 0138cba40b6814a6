#include "engine/audio/low_pass.h"

#include <cmath>
#include <numbers>

#include "engine/audio/wave.h"

namespace zarn {

void LowPass::Process(float* stereo, int frames, float highest) {
  const float share = 1 - std::exp(-2 * std::numbers::pi_v<float> * highest / framesPerSecond);
  for (int i = 0; i < 2 * frames; ++i) {
    float& first = kept[static_cast<size_t>(i % 2)];
    float& second = kept[static_cast<size_t>(i % 2 + 2)];
    first += share * (stereo[i] - first);
    second += share * (first - second);
    stereo[i] = second;
  }
}

}  // namespace zarn
