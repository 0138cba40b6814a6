#include "engine/audio/mixer.h"

#include <algorithm>
#include <utility>

namespace zarn {

void OutputTap::Add(const float* stereo, int frames, uint64_t round) {
  const int skipped = std::max(0, frames - kept);
  const int count = frames - skipped;
  auto valueAt = [&](int i) -> float& { return values[static_cast<size_t>((written - count + i / 2) % kept * 2 + i % 2)]; };
  if (std::exchange(lastRound, round) != round) {
    written += count;
    for (int i = 0; i < 2 * count; ++i) valueAt(i) = 0;
  }
  for (int i = 0; i < 2 * count; ++i) valueAt(i) += stereo[2 * skipped + i];
}

void OutputTap::Read(int channel, std::span<float> latest, uint64_t round) const {
  const auto count = static_cast<int64_t>(latest.size());
  for (int64_t i = 0; i < count; ++i) {
    const int64_t frame = written - count + i;
    const bool isKept = round == lastRound && frame >= 0 && frame >= written - kept && (channel == 0 || channel == 1);
    latest[static_cast<size_t>(i)] = isKept ? values[static_cast<size_t>(frame % kept * 2 + channel)] : 0;
  }
}

template <class F> void Mixer::Change(uint32_t id, F&& change) {
  const std::lock_guard lock(mutex);
  if (const auto found = voices.find(id); found != voices.end()) change(found->second);
}

void Mixer::Play(uint32_t id, Start start) {
  Voice voice;
  static_cast<Start&>(voice) = std::move(start);
  voice.current = voice.first;
  voice.place = voice.stretches[voice.current].from;
  voice.leftNow = voice.left;
  voice.rightNow = voice.right;
  while (voice.skip > 0 && !voice.hasEnded) {
    const int64_t step = std::min<int64_t>(voice.skip, framesPerSecond);
    Advance(voice, nullptr, static_cast<int>(step), {});
    voice.skip -= step;
  }
  const std::lock_guard lock(mutex);
  voices.insert_or_assign(id, std::move(voice));
}

void Mixer::SetVolume(uint32_t id, float left, float right) {
  Change(id, [&](Voice& voice) {
    voice.left = left;
    voice.right = right;
  });
}

void Mixer::SetPaused(uint32_t id, bool paused) {
  Change(id, [&](Voice& voice) {
    voice.isPaused = paused;
    if (paused && voice.fadeLeft >= 0) voice.hasEnded = true;
    if (!paused) voice.isSilent = false;
  });
}

void Mixer::SetNextStretch(uint32_t id, size_t next) {
  Change(id, [&](Voice& voice) { voice.next = static_cast<int64_t>(std::min(next, voice.stretches.size() - 1)); });
}

void Mixer::SetWave(uint32_t id, std::unique_ptr<WaveReader> wave, std::vector<Stretch> stretches) {
  Change(id, [&](Voice& voice) {
    std::swap(voice.wave, wave);
    voice.stretches = std::move(stretches);
    voice.place = std::min(voice.place, voice.stretches[voice.current].to - 1);
  });
}

void Mixer::SetTap(uint32_t id, std::shared_ptr<OutputTap> tap) {
  Change(id, [&](Voice& voice) { std::swap(voice.tap, tap); });
}

void Mixer::Stop(uint32_t id, int64_t fade) {
  fade = std::max<int64_t>(fade, 0);  // less would never come to an end
  Change(id, [&](Voice& voice) {
    if (voice.fadeLeft >= 0 && voice.fadeLeft <= fade) return;
    voice.fadeLeft = voice.fadeLength = fade;
    if (fade == 0 || voice.isPaused) voice.hasEnded = true;
  });
}

void Mixer::Forget(uint32_t id) {
  std::map<uint32_t, Voice>::node_type forgotten;  // its wave is closed after the lock
  const std::lock_guard lock(mutex);
  forgotten = voices.extract(id);
}

Mixer::State Mixer::StateOf(uint32_t id) const {
  const std::lock_guard lock(mutex);
  const auto found = voices.find(id);
  return found == voices.end() ? State() : State{found->second.hasEnded, found->second.played};
}

void Mixer::ReadTap(const OutputTap& tap, int channel, std::span<float> latest) const {
  const std::lock_guard lock(mutex);
  tap.Read(channel, latest, round);
}

void Mixer::Render(float* stereo, int frames) {
  const std::lock_guard lock(mutex);
  ++round;
  if (stereo != nullptr) std::fill_n(stereo, 2 * frames, 0.0f);
  for (auto& [id, voice] : voices) {
    if (voice.hasEnded) continue;
    if (stereo == nullptr || !voice.tap) {
      RenderVoice(voice, stereo, frames);
      continue;
    }
    scratch.assign(static_cast<size_t>(frames) * 2, 0);
    RenderVoice(voice, scratch.data(), frames);
    voice.tap->Add(scratch.data(), frames, round);
    for (int i = 0; i < 2 * frames; ++i) stereo[i] += scratch[static_cast<size_t>(i)];
  }
}

void Mixer::RenderVoice(Voice& voice, float* stereo, int frames) {
  if (voice.isPaused && voice.isSilent) return;
  float left = voice.isPaused ? 0 : voice.left;
  float right = voice.isPaused ? 0 : voice.right;
  if (voice.fadeLeft >= 0) {
    frames = static_cast<int>(std::min<int64_t>(frames, voice.fadeLeft));
    voice.fadeLeft -= frames;
    const float rest = static_cast<float>(voice.fadeLeft) / static_cast<float>(voice.fadeLength);
    left *= rest;
    right *= rest;
  }
  const auto count = static_cast<float>(frames);
  Advance(voice, stereo, frames,
          {voice.leftNow, voice.rightNow, (left - voice.leftNow) / count, (right - voice.rightNow) / count});
  voice.leftNow = left;
  voice.rightNow = right;
  voice.isSilent = voice.isPaused;
  if (voice.fadeLeft == 0) voice.hasEnded = true;
}

void Mixer::Advance(Voice& voice, float* stereo, int frames, Gains gains) {
  while (frames > 0 && !voice.hasEnded) {
    const Stretch& stretch = voice.stretches[voice.current];
    const int count = static_cast<int>(std::min<int64_t>(frames, stretch.to - voice.place));
    if (stereo != nullptr) {
      voice.wave->AddTo(stereo, count, voice.place, gains);
      stereo += 2 * count;
      gains.left += static_cast<float>(count) * gains.leftStep;
      gains.right += static_cast<float>(count) * gains.rightStep;
    }
    frames -= count;
    voice.place += count;
    voice.played += count;
    if (voice.place == stretch.to) EnterNext(voice);
  }
}

void Mixer::EnterNext(Voice& voice) {
  if (voice.next >= 0) voice.current = static_cast<size_t>(std::exchange(voice.next, -1));
  else if (!voice.stretches[voice.current].loop) ++voice.current;
  if (voice.current == voice.stretches.size()) voice.hasEnded = true;
  else voice.place = voice.stretches[voice.current].from;
}

}  // namespace zarn
