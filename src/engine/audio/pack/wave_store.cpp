#include "engine/audio/pack/wave_store.h"

#include <fstream>
#include <functional>
#include <iterator>

#include "engine/audio/pack/vorbis_encoder.h"

namespace zarn {

namespace fs = std::filesystem;

namespace {

// Something of everything that tones can do.
ToneWave Sample() {
  using enum ToneWave::Shape;
  ToneWave wave{.loudness = -20, .room = 0.3f, .echo = 50};
  for (const ToneWave::Shape shape : {Sine, Square, Triangle, Saw, Noise, Pluck}) {
    wave.tones.push_back({.shape = shape,
                          .pitchEnd = 300,
                          .ms = 50,
                          .side = 0.2f,
                          .cut = 900,
                          .repeat = 2,
                          .every = 20,
                          .fade = 90,
                          .glide = 30,
                          .cutEnd = 2000,
                          .ring = 2,
                          .above = 90,
                          .ratio = 1.5f,
                          .bend = 2,
                          .detune = 9,
                          .vibrato = 20,
                          .drive = 1});
  }
  wave.tones.push_back({.notes = "A4:0.5 C#5+E5", .beat = 40});
  return wave;
}

}  // namespace

WaveStore::WaveStore(fs::path folder) : folder(std::move(folder)) {
  if (this->folder.empty()) return;
  fs::create_directories(this->folder);
  maker = std::hash<std::string>()(EncodeWave(Sample().Render()));
}

WaveStore::~WaveStore() {
  std::error_code ignored;
  if (folder.empty()) return;
  for (const auto& entry : fs::directory_iterator(folder, ignored)) {
    if (!used.contains(entry.path())) fs::remove(entry.path(), ignored);
  }
}

std::string WaveStore::Encoded(const ToneWave& wave, const Json& description) {
  if (folder.empty()) return EncodeWave(wave.Render());
  const fs::path file = folder / std::to_string(std::hash<std::string>()(description.Write() + std::to_string(maker)));
  used.insert(file);
  if (std::ifstream kept(file, std::ios::binary); kept) return {std::istreambuf_iterator<char>(kept), {}};
  const std::string encoded = EncodeWave(wave.Render());
  const fs::path begun = file.string() + ".new";  // whoever is stopped leaves no half wave
  std::ofstream(begun, std::ios::binary) << encoded;
  fs::rename(begun, file);
  return encoded;
}

}  // namespace zarn
