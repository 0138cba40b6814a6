#pragma once

#include <filesystem>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "engine/audio/wave.h"

namespace zarn {

float HertzOf(const std::string& note);  // "C#5"; throws WaveError

// Recorded notes: a folder for each instrument, a file for some of its notes, "strings/C#5.ogg". Any thread may ask.
class Instruments {
 public:
  struct Recording {
    float pitch = 0;
    std::vector<std::vector<float>> channels;  // one or two
  };

  explicit Instruments(std::filesystem::path folder) : folder(std::move(folder)) {}

  const Recording& Nearest(const std::string& instrument, float pitch) const;  // throws WaveError
  size_t Mark(const std::string& instrument) const;  // another one after any change
  std::string Any() const;  // its name; "": there is none

 private:
  const std::filesystem::path folder;
  mutable std::mutex mutex;
  mutable std::map<std::string, std::vector<Recording>> known;
};

}  // namespace zarn
