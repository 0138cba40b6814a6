/*
 * Passes what is asked of a source on to the current AudioEngine and lets an analyser read what
 * the source plays. The source looks the engine up anew for each request and goes through the
 * playbacks listed for it; without an engine it does nothing or answers from its own fields. An
 * OutputTap, shared by a source and its analysers, is the link to the mixer.
 */
#include "engine/audio/sound_source.h"

#include <algorithm>

#include "engine/audio/mixer.h"

namespace zarn {

PlaybackId SoundSource::Play(const std::string& sheet, int cueId, int firstBlock) {
  // Taken and set back to 0 before the engine is looked up, so it counts for one call even when
  // that call fails.
  const int64_t start = std::exchange(startTime, 0);
  const Ptr<AudioEngine> engine = AudioEngine::Instance();
  return engine ? engine->Play(*this, sheet, cueId, firstBlock, start) : invalidPlayback;
}

void SoundSource::Stop() {
  const Ptr<AudioEngine> engine = AudioEngine::Instance();
  if (!engine) return;
  for (PlaybackId id : engine->PlaybacksOf(*this)) engine->Stop(id);
}

void SoundSource::Pause(bool pause) {
  const Ptr<AudioEngine> engine = AudioEngine::Instance();
  if (!engine) return;
  for (PlaybackId id : engine->PlaybacksOf(*this)) engine->Pause(id, pause);
}

SourceStatus SoundSource::status() const {
  const Ptr<AudioEngine> engine = AudioEngine::Instance();
  if (engine && engine->IsPlaying(*this)) return SourceStatus::Playing;
  return hasEnded ? SourceStatus::Ended : SourceStatus::Stopped;
}

int64_t SoundSource::TimeMs() const {
  const Ptr<AudioEngine> engine = AudioEngine::Instance();
  const bool isPlaying = engine && engine->StatusOf(latest) != PlaybackStatus::Removed;
  return isPlaying ? engine->TimeMs(latest) : endedTime;
}

void SoundSource::UpdateAll() {
  const Ptr<AudioEngine> engine = AudioEngine::Instance();
  if (!engine) return;
  for (PlaybackId id : engine->PlaybacksOf(*this)) engine->UpdateLabels(id, engine->playbacks.at(id));
}

void SoundSource::OnDestroy() { Stop(); }

bool OutputAnalyser::Attach(SoundSource& newSource) {
  // Comes first, so an Attach that fails leaves no source rather than the old one.
  Detach();
  const Ptr<AudioEngine> engine = AudioEngine::Instance();
  if (!engine) return false;
  source = &newSource;
  // The first analyser makes the tap and hands it to what already plays; later ones share it. It
  // stays with the source after Detach.
  if (!source->tap) {
    source->tap = std::make_shared<OutputTap>();
    for (PlaybackId id : engine->PlaybacksOf(*source)) engine->mixer->SetTap(id, source->tap);
  }
  tap = source->tap;
  return true;
}

void OutputAnalyser::Detach() {
  tap = nullptr;
  source = nullptr;
}

void OutputAnalyser::ReadPcm(int channel, std::span<float> samples) const {
  const Ptr<AudioEngine> engine = AudioEngine::Instance();
  if (engine && tap) engine->mixer->ReadTap(*tap, channel, samples);
  else std::ranges::fill(samples, 0.0f);
}

}  // namespace zarn
