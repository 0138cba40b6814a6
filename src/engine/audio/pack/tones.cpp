#include "engine/audio/pack/tones.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace zarn {
namespace {

// One period of a shape; `phase` is from 0 to 1.
float ShapeAt(ToneWave::Shape shape, float phase, uint32_t& noise) {
  switch (shape) {
    case ToneWave::Shape::Sine: return std::sin(phase * 2 * std::numbers::pi_v<float>);
    case ToneWave::Shape::Square: return phase < 0.5f ? 1.0f : -1.0f;
    case ToneWave::Shape::Triangle: return 1 - 4 * std::abs(phase - 0.5f);
    case ToneWave::Shape::Saw: return 2 * phase - 1;
    case ToneWave::Shape::Noise: break;
  }
  noise = noise * 1664525 + 1013904223;
  return static_cast<float>(noise >> 8) / (1 << 23) - 1;
}

void AddTone(std::vector<float>& stereo, const ToneWave::Tone& tone, int64_t start) {
  const int64_t frames = FramesOf(tone.ms);
  const auto attack = static_cast<float>(std::max<int64_t>(FramesOf(tone.attack), 1));
  const auto release = static_cast<float>(std::max<int64_t>(FramesOf(tone.release), 1));
  const float end = tone.pitchEnd > 0 ? tone.pitchEnd : tone.pitch;
  const float passed = tone.cut > 0 ? 1 - std::exp(-2 * std::numbers::pi_v<float> * tone.cut / framesPerSecond) : 1;
  float phase = 0, level = 0;
  uint32_t noise = 1;
  for (int64_t i = 0; i < frames && (start + i) * 2 + 1 < static_cast<int64_t>(stereo.size()); ++i) {
    const float part = static_cast<float>(i) / static_cast<float>(frames);
    const float edge = std::min({1.0f, static_cast<float>(i) / attack, static_cast<float>(frames - i) / release});
    level += (ShapeAt(tone.shape, phase, noise) - level) * passed;
    const float value = level * edge * tone.volume;
    stereo[static_cast<size_t>(start + i) * 2] += value * std::min(1.0f, 1 - tone.side);
    stereo[static_cast<size_t>(start + i) * 2 + 1] += value * std::min(1.0f, 1 + tone.side);
    phase += (tone.pitch + (end - tone.pitch) * part) / framesPerSecond;
    phase -= std::floor(phase);
  }
}

}  // namespace

Samples ToneWave::Render() const {
  int64_t length = ms;
  for (const Tone& tone : tones) {
    if (ms == 0) length = std::max<int64_t>(length, tone.at + int64_t{tone.every} * (tone.repeat - 1) + tone.ms);
  }
  std::vector<float> stereo(static_cast<size_t>(FramesOf(length)) * 2);
  for (const Tone& tone : tones) {
    for (int i = 0; i < tone.repeat; ++i) AddTone(stereo, tone, FramesOf(tone.at + int64_t{i} * tone.every));
  }
  const bool isMono = std::ranges::all_of(tones, [](const Tone& tone) { return tone.side == 0; });
  Samples samples{isMono ? 1 : 2, {}};
  for (size_t i = 0; i < stereo.size(); i += isMono ? 2 : 1) {
    samples.values.push_back(static_cast<int16_t>(std::clamp(stereo[i], -1.0f, 1.0f) * 32767));
  }
  return samples;
}

}  // namespace zarn
