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

void Mixer::SetVolume(uint32_t id, float left, float right, float highest) {
  Change(id, [&](Voice& voice) {
    voice.left = left;
    voice.right = right;
    voice.highest = highest;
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
  Change(id, [&](Voice& voice) {
    next = std::min(next, voice.stretches.size() - 1);
    const bool staysHere = next == voice.current && voice.stretches[next].loop;
    voice.next = staysHere ? -1 : static_cast<int64_t>(next);
  });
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

int64_t Mixer::FramesLimited() const {
  const std::lock_guard lock(mutex);
  return limiter.FramesAtWork();
}

void Mixer::Render(float* stereo, int frames) {
  const std::lock_guard lock(mutex);
  ++round;
  if (stereo != nullptr) std::fill_n(stereo, 2 * frames, 0.0f);
  for (auto& [id, voice] : voices) {
    if (voice.hasEnded) continue;
    if (stereo != nullptr && (voice.tap || voice.highest > 0)) AddApart(voice, stereo, frames);
    else RenderVoice(voice, stereo, frames);
  }
  if (stereo != nullptr) limiter.Process(stereo, frames);
}

void Mixer::AddApart(Voice& voice, float* stereo, int frames) {
  scratch.assign(static_cast<size_t>(frames) * 2, 0);
  RenderVoice(voice, scratch.data(), frames);
  if (voice.highest > 0) voice.lowPass.Process(scratch.data(), frames, voice.highest);
  if (voice.tap) voice.tap->Add(scratch.data(), frames, round);
  for (int i = 0; i < 2 * frames; ++i) stereo[i] += scratch[static_cast<size_t>(i)];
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
    const int64_t sewn = static_cast<int64_t>(voice.seam.size()) / 2 - voice.seamPlayed;
    const int64_t left = std::min(EndOf(voice) - voice.place, sewn > 0 ? sewn : frames);
    const int count = static_cast<int>(std::min<int64_t>(frames, left));
    if (stereo != nullptr) {
      if (sewn > 0) AddSeam(voice, stereo, count, gains);
      else voice.wave->AddTo(stereo, count, voice.place, gains);
      stereo += 2 * count;
      gains.left += static_cast<float>(count) * gains.leftStep;
      gains.right += static_cast<float>(count) * gains.rightStep;
    }
    frames -= count;
    voice.place += count;
    voice.played += count;
    if (sewn > 0) voice.seamPlayed += count;
    if (voice.place == EndOf(voice)) EnterNext(voice, stereo != nullptr);
  }
}

int64_t Mixer::EndOf(const Voice& voice) {
  const Stretch& stretch = voice.stretches[voice.current];
  if (voice.next < 0 || stretch.bar <= 0) return stretch.to;
  const int64_t bars = (voice.place - stretch.from + stretch.bar - 1) / stretch.bar;
  return std::min(stretch.to, stretch.from + bars * stretch.bar);
}

void Mixer::EnterNext(Voice& voice, bool isHeard) {
  const int64_t end = voice.place, passed = end - voice.stretches[voice.current].from;
  const bool isWanted = voice.next >= 0;
  if (isWanted) voice.current = static_cast<size_t>(std::exchange(voice.next, -1));
  else if (!voice.stretches[voice.current].loop) ++voice.current;
  if (voice.current == voice.stretches.size()) {
    voice.hasEnded = true;
    return;
  }
  const Stretch& stretch = voice.stretches[voice.current];
  voice.place = stretch.from;
  if (isWanted && stretch.phrase > 0) voice.place = std::min(stretch.from + passed % stretch.phrase, stretch.to - 1);
  voice.seam.clear();
  // A wave that repeats as a whole is made for it.
  if (isHeard && voice.stretches.size() > 1 && voice.place != end) Sew(voice, end);
}

// Stretches are cut from a wave where it still sounds: each fades into the next. Beyond its end the last sample stays.
void Mixer::Sew(Voice& voice, int64_t end) {
  constexpr int64_t longest = framesPerSecond / 100;
  const auto count = static_cast<int>(std::min(longest, voice.stretches[voice.current].to - voice.place));
  const float step = 1 / static_cast<float>(count);
  const int more = static_cast<int>(std::clamp<int64_t>(voice.wave->Length() - end, 0, count));
  voice.seam.assign(static_cast<size_t>(count) * 2, 0);
  voice.seamPlayed = 0;
  voice.wave->AddTo(voice.seam.data(), more, end, {1, 1, -step, -step});
  if (more < count) {
    float last[2]{};
    voice.wave->AddTo(last, 1, end + more - 1, {1, 1});
    for (int i = 2 * more; i < 2 * count; ++i) {
      voice.seam[static_cast<size_t>(i)] = last[i % 2] * (1 - static_cast<float>(i / 2) * step);
    }
  }
  voice.wave->AddTo(voice.seam.data(), count, voice.place, {0, 0, step, step});
}

void Mixer::AddSeam(const Voice& voice, float* stereo, int frames, Gains gains) {
  const float* seam = voice.seam.data() + 2 * voice.seamPlayed;
  for (int i = 0; i < frames; ++i) {
    const auto step = static_cast<float>(i);
    stereo[2 * i] += (gains.left + step * gains.leftStep) * seam[2 * i];
    stereo[2 * i + 1] += (gains.right + step * gains.rightStep) * seam[2 * i + 1];
  }
}

}  // namespace zarn
