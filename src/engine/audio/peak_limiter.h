#pragma once

#include <array>

#include "engine/audio/wave.h"

namespace zarn {

// Keeps the sum of all sounds within what speakers can play. It hears everything two milliseconds before it lets it out,
// so that it is quieter before a peak comes, and nothing clips.
class PeakLimiter {
 public:
  static constexpr float ceiling = 0.891f;  // -1 dB

  void Process(float* stereo, int frames);
  int64_t FramesAtWork() const { return atWork; }  // so far

 private:
  static constexpr int ahead = framesPerSecond / 500;

  float GainFor(float peak);
  void Delay(float* stereo, int frames);

  std::array<float, size_t{2} * ahead> waiting{};
  int place = 0;  // in it
  float gain = 1, target = 1, step = 0;
  int held = 0;  // frames until a peak has passed
  int64_t atWork = 0;
};

}  // namespace zarn
