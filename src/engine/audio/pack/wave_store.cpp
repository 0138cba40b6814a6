/*
 * Turns descriptions of tones into encoded waves and keeps them in a folder from one run to the
 * next. A file's name is a hash of the description, the marks of its instruments and `maker`,
 * which is a hash of test waves made at the start; so when the sound code gives other bytes, old
 * files are no longer found. Encoded starts a task for each new name, and Make limits how many
 * work at once. The destructor deletes files that nobody asked for. With an empty folder nothing
 * is read or stored.
 */
#include "engine/audio/pack/wave_store.h"

#include <algorithm>
#include <fstream>
#include <functional>
#include <iterator>
#include <memory>
#include <set>
#include <thread>
#include <vector>

#include "engine/audio/pack/vorbis_encoder.h"

namespace zarn {

namespace fs = std::filesystem;

namespace {

// Something of everything that tones can do.
ToneWave Sample(const std::string& instrument) {
  using enum ToneWave::Shape;
  // The values are chosen so that Voice goes through its filters, drive, vibrato and slides for
  // these shapes. A new feature of tones should be added here, or changes to it leave old waves in
  // use.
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
  wave.tones.push_back({.notes = "A4:0.5 c#5+E5", .beat = 40, .grow = 2});
  if (!instrument.empty()) wave.tones.push_back({.notes = "A4", .beat = 40, .instrument = instrument, .skip = 20});
  return wave;
}

// Each round is followed by some of its beginning.
std::vector<int64_t> EndsOf(const List<ToneWave::Round>& rounds) {
  std::vector<int64_t> ends;
  for (const ToneWave::Round& round : rounds) {
    // Both lengths are turned into frames separately, as Render does it; rounding their sum could
    // miss the cut by a frame. Rounds of 1000 ms with 100 again and of 500 ms end at 1100 and 1600
    // ms.
    ends.push_back((ends.empty() ? 0 : ends.back()) + FramesOf(round.ms) + FramesOf(round.again));
  }
  return ends;
}

}  // namespace

WaveStore::WaveStore(fs::path folder, const Instruments& instruments)
    : folder(std::move(folder)), instruments(instruments), free(std::max(1u, std::thread::hardware_concurrency())) {
  // `this->` is needed: the plain name is the parameter, which has been moved from.
  if (this->folder.empty()) return;
  fs::create_directories(this->folder);
  ToneWave sample = Sample(instruments.Any());
  maker = std::hash<std::string>()(Make(sample));
  // Waves with rounds take another way through Render and another quality, so a second sample
  // covers folding and average loudness.
  sample.rounds.push_back({.ms = 50, .loudness = -20});
  maker += std::hash<std::string>()(Make(sample));
}

WaveStore::~WaveStore() {
  std::error_code ignored;
  if (folder.empty()) return;
  for (const auto& entry : fs::directory_iterator(folder, ignored)) {
    // Keys of `waves` are paths below this same folder, so they compare equal to the entries.
    // Half-written files from a stopped run go too. Errors are ignored, as a destructor must not
    // throw.
    if (!waves.contains(entry.path())) fs::remove(entry.path(), ignored);
  }
}

std::string WaveStore::Make(const ToneWave& wave) {
  free.acquire();
  // A shared_ptr calls its deleter even for null, so the place is given back also when rendering
  // throws. A wave with rounds starts more threads under this one place.
  const std::shared_ptr<void> done(nullptr, [this](void*) { free.release(); });
  constexpr float brief = 0.4f, endless = 0.2f;  // music is most of all that is stored
  return EncodeWave(wave.Render(&instruments), wave.rounds.empty() ? brief : endless, EndsOf(wave.rounds));
}

WaveStore::Wave WaveStore::Encoded(ToneWave wave, const Json& description) {
  // A set, so that an instrument counts once however many tones use it.
  std::set<std::string> players;
  for (const ToneWave::Tone& tone : wave.tones) {
    if (!tone.instrument.empty()) players.insert(tone.instrument);
  }
  size_t mark = maker;
  for (const std::string& player : players) mark += instruments.Mark(player);
  // The name comes from `description` and not from `wave`, so the description must tell all that
  // shapes the sound.
  const fs::path file = folder / std::to_string(std::hash<std::string>()(description.Write() + std::to_string(mark)));
  Wave& result = waves[file];
  // The same wave was asked for before: its task is shared, and no two tasks write one file.
  if (result.valid()) return result;
  return result = std::async(std::launch::async, [this, file, wave = std::move(wave)]() -> std::string {
           if (folder.empty()) return Make(wave);
           if (std::ifstream kept(file, std::ios::binary); kept) return {std::istreambuf_iterator<char>(kept), {}};
           const std::string encoded = Make(wave);
           const fs::path begun = file.string() + ".new";  // whoever is stopped leaves no half wave
           std::ofstream(begun, std::ios::binary) << encoded;
           // The finished file gets its name in one step, so whatever is found under that name is
           // whole.
           fs::rename(begun, file);
           return encoded;
         });
}

}  // namespace zarn
