#pragma once

#include <fstream>
#include <span>
#include <string>

namespace zarn {

// Writes what an AudioEngine with the output Recorder plays to a WAV file. One at a time; it may go on over several
// engines.
class SoundRecording {
 public:
  explicit SoundRecording(const std::string& path);  // IoError
  ~SoundRecording();
  SoundRecording(const SoundRecording&) = delete;
  SoundRecording& operator=(const SoundRecording&) = delete;

 private:
  void WriteHeader();

  std::ofstream file;
  uint32_t size = 0;  // of the samples, in bytes
};

}  // namespace zarn
