/*
 * Adds stored 16-bit samples, or silence, to float sums behind the WaveReader interface.
 * SampleReader chooses a function by the number of channels and by what the processor can do, and
 * each of them ends in the loop of AddFrames. Samples are shared and only read, so many readers
 * can play one wave.
 */
#include "engine/audio/wave.h"

namespace zarn {
namespace {

constexpr float scale = 1.0f / 32768;

// Inlined by force, so that the loop is compiled within each caller with the instructions that
// caller may use. With one channel both sides read values[i]; with two the right side reads
// values[2 * i + 1].
template <int channels> [[gnu::always_inline]] inline void AddFrames(float* __restrict left, float* __restrict right,
                                                                     const int16_t* __restrict values, int frames,
                                                                     Gains gains) {
  if (gains.leftStep == 0 && gains.rightStep == 0) {
    for (int i = 0; i < frames; ++i) {
      left[i] += gains.left * values[channels * i];
      right[i] += gains.right * values[channels * i + channels - 1];
    }
    return;
  }
  // The gain comes from the frame number instead of a running sum, so rounding errors don't pile
  // up and frames don't depend on each other. From 0.5 with a step of 0.001, frame 100 gets 0.6.
  for (int i = 0; i < frames; ++i) {
    const auto step = static_cast<float>(i);
    left[i] += (gains.left + step * gains.leftStep) * values[channels * i];
    right[i] += (gains.right + step * gains.rightStep) * values[channels * i + channels - 1];
  }
}

template <int channels> void Add(Channels sum, const int16_t* values, int frames, Gains gains) {
  AddFrames<channels>(sum.left, sum.right, values, frames, gains);
}

// All time of the mixer is spent here. Most processors take eight frames at once, if they are asked.
#ifdef __x86_64__
template <int channels> [[gnu::target("avx2")]] void AddWide(Channels sum, const int16_t* values, int frames, Gains gains) {
  AddFrames<channels>(sum.left, sum.right, values, frames, gains);
}
// Must be asked before AddWide is called, as a processor without AVX2 can't run its instructions.
const bool isWide = __builtin_cpu_supports("avx2");
#else
constexpr bool isWide = false;
template <int channels> constexpr auto AddWide = Add<channels>;
#endif

class SampleReader final : public WaveReader {
 public:
  explicit SampleReader(std::shared_ptr<const Samples> samples) : samples(std::move(samples)) {}

  int64_t Length() const override { return samples->Frames(); }

  void AddTo(Channels sum, int frames, int64_t from, Gains gains) override {
    // Scaling the gains once saves scaling each sample: at a gain of 1, the value 16384 adds 0.5.
    gains = {gains.left * scale, gains.right * scale, gains.leftStep * scale, gains.rightStep * scale};
    const auto add = samples->channels == 2 ? (isWide ? AddWide<2> : Add<2>) : (isWide ? AddWide<1> : Add<1>);
    // Channels alternate in values, so frame 100 of a stereo wave starts at index 200.
    add(sum, samples->values.data() + from * samples->channels, frames, gains);
  }

 private:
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
