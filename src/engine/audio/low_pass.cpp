/*
 * Smooths each channel through two one-pole stages in a row. Their state outlasts the call, so
 * successive blocks of one sound must pass through the same object in order.
 */
#include "engine/audio/low_pass.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace zarn {

void LowPass::Process(Channels channels, int frames, float highest) {
  const float share = 1 - std::exp(-2 * std::numbers::pi_v<float> * highest / framesPerSecond);
  for (const auto& [values, stages] : {std::pair(channels.left, &kept[0]), std::pair(channels.right, &kept[1])}) {
    for (int i = 0; i < frames; ++i) {
      stages->first += share * (values[i] - stages->first);
      stages->second += share * (stages->first - stages->second);
      values[i] = stages->second;
    }
  }
}

}  // namespace zarn
