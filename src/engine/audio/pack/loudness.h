#pragma once

#include <vector>

namespace zarn {

// How loud pairs of left and right are to human ears, in LUFS (ITU-R BS.1770).
struct Loudness {
  float loudest;  // within 0.4 seconds
  float average;

  explicit Loudness(const std::vector<float>& stereo);
};

}  // namespace zarn
