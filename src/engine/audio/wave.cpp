#include "engine/audio/wave.h"

namespace zarn {
namespace {

constexpr float scale = 1.0f / 32768;

class SampleReader final : public WaveReader {
 public:
  explicit SampleReader(std::shared_ptr<const Samples> samples) : samples(std::move(samples)) {}

  int64_t Length() const override { return samples->Frames(); }

  void AddTo(float* stereo, int frames, int64_t from, Gains gains) override {
    const int16_t* values = samples->values.data() + from * samples->channels;
    if (samples->channels == 2) Add<2>(stereo, values, frames, gains);
    else Add<1>(stereo, values, frames, gains);
  }

 private:
  template <int channels>
  static void Add(float* __restrict stereo, const int16_t* __restrict values, int frames, Gains gains) {
    gains = {gains.left * scale, gains.right * scale, gains.leftStep * scale, gains.rightStep * scale};
    if (gains.leftStep == 0 && gains.rightStep == 0) {
      for (int i = 0; i < frames; ++i) {
        stereo[2 * i] += gains.left * values[channels * i];
        stereo[2 * i + 1] += gains.right * values[channels * i + channels - 1];
      }
      return;
    }
    for (int i = 0; i < frames; ++i) {
      const auto step = static_cast<float>(i);
      stereo[2 * i] += (gains.left + step * gains.leftStep) * values[channels * i];
      stereo[2 * i + 1] += (gains.right + step * gains.rightStep) * values[channels * i + channels - 1];
    }
  }

  const std::shared_ptr<const Samples> samples;
};

class SilenceReader final : public WaveReader {
 public:
  explicit SilenceReader(int64_t frames) : length(frames) {}
  int64_t Length() const override { return length; }
  void AddTo(float*, int, int64_t, Gains) override {}

 private:
  const int64_t length;
};

}  // namespace

std::unique_ptr<WaveReader> ReadSilence(int64_t frames) { return std::make_unique<SilenceReader>(frames); }

std::unique_ptr<WaveReader> ReadSamples(std::shared_ptr<const Samples> samples) {
  return std::make_unique<SampleReader>(std::move(samples));
}

}  // namespace zarn
