#pragma once

#include <filesystem>
#include <future>
#include <map>
#include <semaphore>
#include <string>

#include "engine/audio/pack/instruments.h"
#include "engine/audio/pack/tones.h"
#include "engine/core/json.h"

namespace zarn {

// Keeps described waves between two runs of the packer, which makes only those anew whose description has changed.
class WaveStore {
 public:
  WaveStore(std::filesystem::path folder, const Instruments& instruments);  // "" keeps nothing
  ~WaveStore();                                                             // forgets what nobody has asked for
  WaveStore(const WaveStore&) = delete;
  WaveStore& operator=(const WaveStore&) = delete;

  using Wave = std::shared_future<std::string>;
  Wave Encoded(ToneWave wave, const Json& description);  // many are made at the same time

 private:
  std::string Make(const ToneWave& wave);

  const std::filesystem::path folder;
  const Instruments& instruments;
  size_t maker = 0;  // differs when waves would sound different now
  std::counting_semaphore<> free;
  std::map<std::filesystem::path, Wave> waves;
};

}  // namespace zarn
