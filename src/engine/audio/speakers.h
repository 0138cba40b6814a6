#pragma once

#include <cstdint>

namespace zarn {

class Mixer;

// Plays what a mixer renders, from a thread of its own.
class Speakers {
 public:
  explicit Speakers(Mixer& mixer);  // IoError where there is no sound card
  ~Speakers();
  Speakers(const Speakers&) = delete;
  Speakers& operator=(const Speakers&) = delete;

 private:
  uint32_t device = 0;
};

}  // namespace zarn
