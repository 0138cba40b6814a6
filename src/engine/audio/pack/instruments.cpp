/*
 * Finds the recording of an instrument that is nearest to a pitch. File names give the pitches,
 * and a folder is decoded when its instrument is first asked for and then kept in memory. Mark and
 * Any look at the disk each time instead.
 */
#include "engine/audio/pack/instruments.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <fstream>
#include <functional>
#include <iterator>

#include "engine/audio/wave_bank.h"

namespace zarn {

namespace fs = std::filesystem;

namespace {

std::string Content(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

std::vector<std::vector<float>> ChannelsOf(const Samples& samples) {
  std::vector<std::vector<float>> channels(static_cast<size_t>(samples.channels));
  for (size_t i = 0; i < samples.values.size(); ++i) {
    channels[i % channels.size()].push_back(static_cast<float>(samples.values[i]) / 32768);
  }
  return channels;
}

}  // namespace

float HertzOf(const std::string& note) {
  const size_t letter = std::string("C D EF G A B").find(note.substr(0, 1));
  const bool isSharp = note.size() == 3 && note[1] == '#';
  if (letter == std::string::npos || note.size() != (isSharp ? 3 : 2) || !std::isdigit(note.back())) {
    throw WaveError("there is no note " + note);
  }
  // The letter's position in the string is its halftone above C, and 57 is the number of A4. So
  // "C#5" gives 0 + 1 + 60 - 57 = 4 halftones above 440 Hz, about 554 Hz.
  const int halftones = static_cast<int>(letter) + (isSharp ? 1 : 0) + 12 * (note.back() - '0') - 57;
  return 440 * std::exp2(static_cast<float>(halftones) / 12);
}

// The reference stays good after the lock is gone: a filled list isn't changed again, and entries
// of a map don't move.
const Instruments::Recording& Instruments::Nearest(const std::string& instrument, float pitch) const {
  const std::lock_guard lock(mutex);
  std::vector<Recording>& notes = known[instrument];
  if (notes.empty() && fs::is_directory(folder / instrument)) {
    for (const auto& entry : fs::directory_iterator(folder / instrument)) {
      notes.push_back({HertzOf(entry.path().stem()), ChannelsOf(DecodeWave(Content(entry.path())))});
    }
    std::ranges::sort(notes, {}, &Recording::pitch);  // folders have no order
  }
  if (notes.empty()) throw WaveError("there is no instrument " + instrument);
  // Ears compare ratios, not differences: for 300 Hz, a recording at 430 is nearer than one at
  // 200.
  return *std::ranges::min_element(notes, {}, [&](const Recording& note) { return std::abs(std::log(note.pitch / pitch)); });
}

size_t Instruments::Mark(const std::string& instrument) const {
  size_t mark = 0;
  if (!fs::is_directory(folder / instrument)) return mark;
  for (const auto& entry : fs::directory_iterator(folder / instrument)) {  // in any order
    // A sum doesn't depend on the order of the files. The name is part of it, so that renaming a
    // note counts as a change.
    mark += std::hash<std::string>()(entry.path().filename().string() + Content(entry.path()));
  }
  return mark;
}

std::string Instruments::Any() const {
  std::string first;
  if (!fs::is_directory(folder)) return first;
  for (const auto& entry : fs::directory_iterator(folder)) {
    const std::string name = entry.path().filename();
    if (first.empty() || name < first) first = name;
  }
  return first;
}

}  // namespace zarn
