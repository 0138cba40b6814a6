#pragma once

#include <filesystem>
#include <set>
#include <string>

#include "engine/audio/pack/tones.h"
#include "engine/core/json.h"

namespace zarn {

// Keeps described waves between two runs of the packer, which makes only those anew whose description has changed.
class WaveStore {
 public:
  explicit WaveStore(std::filesystem::path folder);  // "" keeps nothing
  ~WaveStore();                                      // forgets what nobody has asked for
  WaveStore(const WaveStore&) = delete;
  WaveStore& operator=(const WaveStore&) = delete;

  std::string Encoded(const ToneWave& wave, const Json& description);

 private:
  const std::filesystem::path folder;
  size_t maker = 0;  // differs when waves would sound different now
  std::set<std::filesystem::path> used;
};

}  // namespace zarn
