#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace zarn {

// Everything is mixed at this rate, and all stored waves have it. A frame is one sample of each channel.
inline constexpr int framesPerSecond = 48000;

constexpr int64_t FramesOf(int64_t milliseconds) { return milliseconds * framesPerSecond / 1000; }
constexpr int64_t MillisecondsOf(int64_t frames) { return frames * 1000 / framesPerSecond; }

// The volume of both channels while some frames are mixed: it moves evenly, so that no change clicks.
struct Gains {
  float left = 0, right = 0;
  float leftStep = 0, rightStep = 0;  // from frame to frame
};

// Frames that are being added up, each channel for itself: so processors take several at once.
struct Channels {
  float* left = nullptr;
  float* right = nullptr;

  Channels From(int frame) const { return {left + frame, right + frame}; }
  explicit operator bool() const { return left != nullptr; }
};

// Room for them.
class ChannelBuffer {
 public:
  Channels Clear(int frames) {
    values.assign(static_cast<size_t>(frames) * 2, 0);
    return {values.data(), values.data() + frames};
  }

 private:
  std::vector<float> values;
};

// A wave that can be read at any place.
class WaveReader {
 public:
  virtual ~WaveReader() = default;

  virtual int64_t Length() const = 0;  // in frames
  // Adds frames of the wave to others. They all lie inside the wave.
  virtual void AddTo(Channels sum, int frames, int64_t from, Gains gains) = 0;
};

// Decoded samples, shared by everybody who plays them.
struct Samples {
  int channels = 1;  // or 2
  std::vector<int16_t> values;

  int64_t Frames() const { return static_cast<int64_t>(values.size()) / channels; }
};

std::unique_ptr<WaveReader> ReadSamples(std::shared_ptr<const Samples> samples);
std::unique_ptr<WaveReader> ReadSilence(int64_t frames);

}  // namespace zarn
