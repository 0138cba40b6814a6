#include <chrono>
#include <cmath>
#include <thread>
#include <vector>

#include "engine/audio/mixer.h"
#include "engine/audio/pack/tones.h"
#include "engine/audio/pack/vorbis_encoder.h"
#include "engine/audio/wave_bank.h"
#include "ratio.h"

namespace zarn {
namespace {

std::shared_ptr<const Samples> MakeSamples(int channels) {
  auto samples = std::make_shared<Samples>();
  samples->channels = channels;
  for (int i = 0; i < framesPerSecond * channels; ++i) {
    samples->values.push_back(static_cast<int16_t>(1000 * std::sin(i * 0.05)));
  }
  return samples;
}

// Sixty-four decoded voices, mixed for ten seconds in the portions that speakers ask for. The yardstick is a
// hundredth of those ten seconds: at most 0.30 means three hundred times as fast as they are heard.
void CompareMixing(const char* name, int channels, bool isMoving) {
  constexpr int voices = 64, seconds = 10, portion = 1000;
  Mixer mixer;
  const auto samples = MakeSamples(channels);
  for (uint32_t id = 1; id <= voices; ++id) {
    mixer.Play(id, {.wave = ReadSamples(samples),
                    .stretches = {{0, samples->Frames(), true}},
                    .skip = id * 700,
                    .left = 0.1f,
                    .right = 0.1f});
  }
  std::vector<float> stereo(2 * portion);
  float volume = 0;
  CompareRuns(
      name,
      [&] {
        for (int frame = 0; frame < seconds * framesPerSecond; frame += portion) {
          if (isMoving) {
            volume = 0.1f - volume;
            for (uint32_t id = 1; id <= voices; ++id) mixer.SetVolume(id, volume, 0.1f);
          }
          mixer.Render(stereo.data(), portion);
        }
      },
      [] {
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(seconds * 10);
        while (std::chrono::steady_clock::now() < end) std::this_thread::yield();
      },
      0.3);
}

// What a frame loses when a short wave is played for the first time; it has 16 ms.
void TellOfDecoding() {
  ToneWave wave;
  wave.tones.push_back({.shape = ToneWave::Shape::Noise, .ms = 2000, .side = 0.5f});
  const std::string ogg = EncodeWave(wave.Render());
  const double seconds = Seconds([&] {
    for (int i = 0; i < 20; ++i) DecodeWave(ogg);
  });
  std::printf("two seconds of stereo are decoded in %.1f ms\n", seconds * 50);
}

}  // namespace
}  // namespace zarn

int main() {
  zarn::TellOfDecoding();
  zarn::CompareMixing("64 voices / a hundredth of their time", 1, false);
  zarn::CompareMixing("64 stereo voices / a hundredth", 2, false);
  zarn::CompareMixing("64 voices with moving volumes / a hundredth", 1, true);
}
