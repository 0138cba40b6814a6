#include "engine/audio/wave.h"

namespace zarn {
namespace {

constexpr float scale = 1.0f / 32768;

class SampleReader final : public WaveReader {
 public:
  explicit SampleReader(std::shared_ptr<const Samples> samples) : samples(std::move(samples)) {}

  int64_t Length() const override { return samples->Frames(); }

  void AddTo(Channels sum, int frames, int64_t from, Gains gains) override {
    const int16_t* values = samples->values.data() + from * samples->channels;
    gains = {gains.left * scale, gains.right * scale, gains.leftStep * scale, gains.rightStep * scale};
    if (samples->channels == 2) Add<2>(sum.left, sum.right, values, frames, gains);
    else Add<1>(sum.left, sum.right, values, frames, gains);
  }

 private:
  template <int channels> static void Add(float* __restrict left, float* __restrict right, const int16_t* __restrict values,
                                          int frames, Gains gains) {
    if (gains.leftStep == 0 && gains.rightStep == 0) {
      for (int i = 0; i < frames; ++i) {
        left[i] += gains.left * values[channels * i];
        right[i] += gains.right * values[channels * i + channels - 1];
      }
      return;
    }
    for (int i = 0; i < frames; ++i) {
      const auto step = static_cast<float>(i);
      left[i] += (gains.left + step * gains.leftStep) * values[channels * i];
      right[i] += (gains.right + step * gains.rightStep) * values[channels * i + channels - 1];
    }
  }

  const std::shared_ptr<const Samples> samples;
};

class SilenceReader final : public WaveReader {
 public:
  explicit SilenceReader(int64_t frames) : length(frames) {}
  int64_t Length() const override { return length; }
  void AddTo(Channels, int, int64_t, Gains) override {}

 private:
  const int64_t length;
};

}  // namespace

std::unique_ptr<WaveReader> ReadSilence(int64_t frames) { return std::make_unique<SilenceReader>(frames); }

std::unique_ptr<WaveReader> ReadSamples(std::shared_ptr<const Samples> samples) {
  return std::make_unique<SampleReader>(std::move(samples));
}

}  // namespace zarn
