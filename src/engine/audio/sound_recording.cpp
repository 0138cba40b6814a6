/*
 * Streams the samples that come through AudioEngine::record into a WAV file of floats. The header
 * goes first with a size of 0, the callback appends samples and counts their bytes, and the
 * destructor writes the header again with the final count.
 */
#include "engine/audio/sound_recording.h"

#include "engine/audio/audio_engine.h"
#include "engine/audio/wave.h"
#include "engine/core/error.h"

namespace zarn {

SoundRecording::SoundRecording(const std::string& path) : file(path, std::ios::binary) {
  WriteHeader();
  if (!file) throw IoError("can't write " + path);
  // Set only once the file has proved writable: when the constructor throws, no destructor runs to
  // take the callback back.
  AudioEngine::record = [this](std::span<const float> stereo) {
    file.write(reinterpret_cast<const char*>(stereo.data()), static_cast<std::streamsize>(stereo.size_bytes()));
    size += static_cast<uint32_t>(stereo.size_bytes());
  };
}

SoundRecording::~SoundRecording() {
  AudioEngine::record = nullptr;
  file.seekp(0);
  WriteHeader();
}

void SoundRecording::WriteHeader() {
  constexpr uint32_t headerSize = 46, bytesPerFrame = 2 * sizeof(float);
  const auto put = [&](uint64_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) file.put(static_cast<char>(value >> (8 * i)));
  };
  file << "RIFF";
  // The RIFF size leaves out its own first 8 bytes: without samples it is 46 - 8 = 38.
  put(headerSize - 8 + size, 4);
  file << "WAVEfmt ";
  put(18, 4);
  put(3, 2);  // floats, which also show what is too loud
  put(2, 2);
  put(framesPerSecond, 4);
  put(framesPerSecond * bytesPerFrame, 4);
  put(bytesPerFrame, 2);
  put(8 * sizeof(float), 2);
  put(0, 2);
  file << "data";
  put(size, 4);
}

}  // namespace zarn
