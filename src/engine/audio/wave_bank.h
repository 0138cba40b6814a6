#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/wave.h"
#include "engine/core/error.h"

namespace zarn {

ZARN_ERROR(WaveError, FormatError);

// A file of named waves in Ogg Vorbis. Numbers are little-endian:
//
//   4  "ZWB1"     4  number of waves
//   for each:  2 size of its name, name     8 its place in the file     8 its size     8 its frames
class WaveBank {
 public:
  // Reads the index only. Throws IoError and WaveError.
  explicit WaveBank(std::string file);

  // A reader of its own for everybody who plays the wave; null when there is none of that name. Short waves are
  // decoded whole when they are first wanted, long ones while they play.
  std::unique_ptr<WaveReader> Open(std::string_view wave);
  // As long as the wave, but silent: for those who only let time pass.
  std::unique_ptr<WaveReader> OpenSilent(std::string_view wave) const;

  const std::string& File() const { return file; }

  // Of Ogg files by name. With a key each is encrypted, see MediaFile.
  static std::string Write(const std::map<std::string, std::string>& waves, const std::string& key = "");

 private:
  struct Entry {
    uint64_t place = 0, size = 0;
    int64_t frames = 0;
    std::shared_ptr<const Samples> samples;  // once they are decoded
  };

  const std::string file;
  std::map<std::string, Entry, std::less<>> entries;
};

// All of an Ogg Vorbis file, and its length. They throw WaveError.
Samples DecodeWave(std::string_view ogg);
int64_t FramesOfWave(std::string_view ogg);

}  // namespace zarn
