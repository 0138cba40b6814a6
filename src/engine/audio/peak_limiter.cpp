/*
 * Lowers loud sound ahead of its peaks by holding it back in a ring of 96 frames. Process measures
 * the frame that comes in, GainFor turns that into a gain, and the gain goes to the older frame
 * that the ring gives out. Process and Delay advance the same place, so the delay stays equal
 * whichever path a block takes.
 */
#include "engine/audio/peak_limiter.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace zarn {

// Falls evenly to what the peak needs until that comes out, and rises again after it.
float PeakLimiter::GainFor(float peak) {
  // The goal lies above 1 so that the rise reaches 1 and the short path in Process opens again.
  constexpr float rise = 1.0f / (0.05f * framesPerSecond), goal = 1.05f;
  if (peak > ceiling) {
    const float needed = ceiling / peak;
    // A peak of 1.782 needs 0.5, so from 1 the step is 0.5 / 96. While an earlier fall is
    // unfinished its steeper step stays, or that peak would come out too loud.
    step = std::max(gain > target ? step : 0, (gain - needed) / ahead);
    target = std::min(target, needed);
    // Counting its own call, a peak leaves the ring on the 97th.
    held = ahead + 1;
  }
  if (held > 0) {
    gain = std::max(std::min(gain, target), gain - step);
    --held;
  } else {
    target = 1;
    gain = std::min(1.0f, gain + (goal - gain) * rise);
  }
  return gain;
}

// What nobody has to lower only waits.
void PeakLimiter::Delay(float* stereo, int frames) {
  while (frames > 0) {
    const int count = std::min(frames, ahead - place);
    std::swap_ranges(stereo, stereo + 2 * count, waiting.data() + 2 * place);
    stereo += 2 * count;
    frames -= count;
    place = (place + count) % ahead;
  }
}

void PeakLimiter::Process(float* stereo, int frames) {
  int peaks = 0;
  for (int i = 0; i < 2 * frames; ++i) peaks += std::abs(stereo[i]) > ceiling;
  if (peaks == 0 && held == 0 && gain == 1) return Delay(stereo, frames);
  for (int i = 0; i < frames; ++i) {
    float& left = stereo[2 * i];
    float& right = stereo[2 * i + 1];
    const float now = GainFor(std::max(std::abs(left), std::abs(right)));
    atWork += now < 1;
    const auto slot = static_cast<size_t>(2 * place);
    left = std::exchange(waiting[slot], left) * now;
    right = std::exchange(waiting[slot + 1], right) * now;
    if (++place == ahead) place = 0;
  }
}

}  // namespace zarn
