/*
 * Starts, tracks and stops the sounds of one object on sources lent by the manager. A play call
 * borrows a source if the slot of its kind is empty, lets the manager play the cue and files a
 * record in m_cachePb. The stop and pause calls work on those records, so they reach only sounds
 * begun here. Records of ended sounds go to a pool that all components share. Release stops what
 * must not play on, returns the sources and empties the list.
 */
#include "app/audio/sonavox_audio_assist.h"

#include <algorithm>
#include <cmath>

#include "app/audio/movie/subtitle_show.h"
#include "app/audio/sonavox_audio_manager.h"

namespace zarn::Moxa::Sonavox {

namespace {

// Records that are used again, for all components.
List<Ref<PlaybackInfo>>& Pool() {
  static List<Ref<PlaybackInfo>> pool;
  return pool;
}

// Keeps the cue as it is now: while it is loaded, its language may change.
Ref<PlaybackInfo> RecordOf(const CueInfo& cue) {
  Ref<PlaybackInfo> record;
  if (Pool().empty()) {
    record = MakeRef<PlaybackInfo>();
  } else {
    record = std::move(Pool().back());
    Pool().pop_back();
  }
  record->Info = cue;
  return record;
}

}  // namespace

// ---- Its life

void SonavoxAudioAssist::Awake() { m_manager = SonavoxAudioManager::Instance(); }

void SonavoxAudioAssist::OnEnable() {
  if (Prepare3DSrc) PrepareSource(true);
  if (Prepare2DSrc) PrepareSource(false);
  if (AutoPlay) PlaySound(PlayIndex);
}

void SonavoxAudioAssist::OnDisable() {
  Release();
  if (Subtitle) Subtitle->Stop(SubtitleShow::anyRun);
}

void SonavoxAudioAssist::Update() {
  if (LightMode && m_occupyPlayer) {
    // The sources go back only once no tracked sound is alive, and that includes sounds played as
    // UI or music.
    DropFinished();
    if (m_cachePb.empty()) ReturnSources();
  }
  if (AnimationMode) Animate();
}

void SonavoxAudioAssist::Animate() {
  // Acts only on a change, since an animation may hold the same values for many frames. Going from
  // index 0 to 1 while AnimationPlay stays true starts entry 1 and leaves entry 0 playing.
  if (PlayIndex == m_lastPlayIndex && AnimationPlay == m_lastAnimationPlay) return;
  const bool isListed = PlayIndex >= 0 && PlayIndex < ListAudio.Count();
  if (AnimationPlay) PlaySound(PlayIndex);
  else if (isListed) StopSound(ListAudio[static_cast<size_t>(PlayIndex)].LogicName);
  else return;
  m_lastPlayIndex = PlayIndex;
  m_lastAnimationPlay = AnimationPlay;
}

// ---- Sources

Ptr<SonatomSourceEx>* SonavoxAudioAssist::SlotOf(AudioSourceType type) {
  // Only these three kinds have a slot. UI and music give null, as the manager plays them on
  // sources of its own.
  switch (type) {
    case AudioSourceType::ThreeD: return &ThreeDSource;
    case AudioSourceType::TwoD: return &TwoDSource;
    case AudioSourceType::Raw: return &RawSource;
    default: return nullptr;
  }
}

Ptr<SonatomSourceEx> SonavoxAudioAssist::GetSource(AudioSourceType type) const {
  const Ptr<SonatomSourceEx>* slot = const_cast<SonavoxAudioAssist*>(this)->SlotOf(type);
  return slot != nullptr ? *slot : nullptr;
}

void SonavoxAudioAssist::SetSource(AudioSourceType type) {
  Ptr<SonatomSourceEx>* slot = SlotOf(type);
  if (slot == nullptr || !m_manager) return;
  const Ptr<SonatomSourceEx> source = m_manager->GetSource(type);
  // Done at once, so that the source is in place before its first sound. Afterwards the manager
  // calls Follow at each update while the source is lent.
  source->Target = &transform();
  source->Follow();
  for (const std::string& label : Labels) m_manager->SetSelectorLabel(source, label);
  *slot = source;
  m_occupyPlayer = true;
}

void SonavoxAudioAssist::PrepareSource(bool is3D) { EnsureSource(is3D ? AudioSourceType::ThreeD : AudioSourceType::TwoD); }

Ptr<SonatomSourceEx> SonavoxAudioAssist::EnsureSource(AudioSourceType type) {
  // A source already in the slot is kept, so later sounds of this kind share it until
  // ReturnSources empties the slot.
  if (!GetSource(type)) SetSource(type);
  return GetSource(type);
}

void SonavoxAudioAssist::SetVolume(float volume, AudioSourceType sourceType) {
  const bool isBoth = sourceType == AudioSourceType::None;
  // The Raw source isn't affected. The volume lasts only while the source is borrowed, as
  // ReturnSource puts it back to 1.
  if (ThreeDSource && (isBoth || sourceType == AudioSourceType::ThreeD)) ThreeDSource->volume = volume;
  if (TwoDSource && (isBoth || sourceType == AudioSourceType::TwoD)) TwoDSource->volume = volume;
}

bool SonavoxAudioAssist::SelfAudioOn() const {
  const auto isPlaying = [](const Ptr<SonatomSourceEx>& source) {
    return source && source->status() == SourceStatus::Playing;
  };
  return isPlaying(TwoDSource) || isPlaying(ThreeDSource);
}

void SonavoxAudioAssist::ReturnSources() {
  for (Ptr<SonatomSourceEx>* slot : {&ThreeDSource, &TwoDSource, &RawSource}) {
    if (m_manager) m_manager->ReturnSource(*slot);
    *slot = nullptr;
  }
  m_occupyPlayer = false;
}

// What isn't stopped plays to its end on the returned sources. Paused sounds would never get there.
void SonavoxAudioAssist::Release() {
  if (SourceStopWhenRelease) {
    if (ThreeDSource) ThreeDSource->Stop();
    if (TwoDSource) TwoDSource->Stop();
  } else {
    StopSoundNormal();
  }
  const auto engine = AudioEngine::Instance();
  // This looks through the records, so it has to come before the list is emptied. A second
  // Release, as when OnDestroy follows OnDisable, finds no sources and no records left.
  StopWhere([&](const PlaybackInfo& info) { return engine && engine->IsPaused(info.Playback); });
  ReturnSources();
  while (!m_cachePb.empty()) Untrack(m_cachePb.size() - 1);
}

// ---- Playing

void SonavoxAudioAssist::Track(PlaybackId playback, Ref<PlaybackInfo> record, bool stopsRightNow) {
  record->Playback = playback;
  record->StopRightNow = stopsRightNow;
  (playback != invalidPlayback ? m_cachePb : Pool()).push_back(std::move(record));
}

void SonavoxAudioAssist::Untrack(size_t index) {
  // Done before the removal, after which this index would name another record or none.
  Pool().push_back(m_cachePb[index]);
  m_cachePb.RemoveAt(index);
}

void SonavoxAudioAssist::DropFinished() {
  // Goes backwards, because Untrack moves the later entries down and a forward walk would skip
  // one.
  for (size_t i = m_cachePb.size(); i-- > 0;) {
    if (!SonavoxAudioManager::IsAudioAlive(m_cachePb[i]->Playback)) Untrack(i);
  }
}

PlaybackId SonavoxAudioAssist::PlaySound(const std::string& cueName, AudioSourceType type) {
  DropFinished();
  if (!m_manager || cueName.empty()) return invalidPlayback;
  const CueInfo* info = m_manager->FindCue(cueName);
  if (info == nullptr) {
    m_manager->ReportMissing(cueName);
    return invalidPlayback;
  }
  Ref<PlaybackInfo> record = RecordOf(*info);
  PlaybackId playback = invalidPlayback;
  switch (type) {
    case AudioSourceType::UI: playback = m_manager->PlaySoundUI(cueName); break;
    case AudioSourceType::Bgm: playback = m_manager->PlaySoundBgm(cueName, ""); break;
    case AudioSourceType::ThreeD:
    case AudioSourceType::TwoD:
    case AudioSourceType::Raw: playback = m_manager->PlaySound(EnsureSource(type), cueName); break;
    default: break;
  }
  // A loop doesn't end by itself, so it is marked as one that StopSoundNormal has to stop when the
  // component lets go.
  Track(playback, std::move(record), SonavoxAudioManager::IsLoopAudio(cueName, type));
  // Subtitles start for a known cue even if the playback is invalid, for instance while the
  // manager is muted.
  if (Subtitle) Subtitle->Play(cueName);
  return playback;
}

PlaybackId SonavoxAudioAssist::PlaySound(int32_t cueId, AudioSourceType type) {
  return m_manager ? PlaySound(m_manager->GetCue(cueId), type) : invalidPlayback;
}

PlaybackId SonavoxAudioAssist::PlaySound(int32_t index) {
  if (index < 0 || index >= ListAudio.Count()) return invalidPlayback;
  const AudioDataForAssit entry = ListAudio[static_cast<size_t>(index)];
  return PlaySound(entry.CueName, entry.Type);
}

PlaybackId SonavoxAudioAssist::PlaySound(const std::string& logicName) {
  const auto entry = std::ranges::find(ListAudio, logicName, &AudioDataForAssit::LogicName);
  return entry == ListAudio.end() ? invalidPlayback : PlaySound(static_cast<int32_t>(entry - ListAudio.begin()));
}

void SonavoxAudioAssist::PlaySoundAll() {
  for (int32_t i = 0; i < ListAudio.Count(); ++i) PlaySound(i);
}

PlaybackId SonavoxAudioAssist::PlaySoundSeek(const std::string& cueName, AudioSourceType type, int64_t startTimeMs) {
  const CueInfo* info = m_manager ? m_manager->FindCue(cueName) : nullptr;
  if (info == nullptr) return invalidPlayback;
  Ref<PlaybackInfo> record = RecordOf(*info);
  const PlaybackId playback = m_manager->PlaySoundSeek(EnsureSource(type), cueName, startTimeMs);
  // A sound begun part way is marked whether it loops or not, so it doesn't play on after
  // StopSoundNormal.
  Track(playback, std::move(record), true);
  if (Subtitle) {
    Subtitle->Prepare(cueName);
    // Jump takes seconds: a start of 2500 ms becomes 2.5.
    Subtitle->Jump(static_cast<float>(startTimeMs) / 1000);
  }
  return playback;
}

PlaybackId SonavoxAudioAssist::PlaySoundSeek(int32_t cueId, AudioSourceType type, int64_t startTimeMs) {
  return m_manager ? PlaySoundSeek(m_manager->GetCue(cueId), type, startTimeMs) : invalidPlayback;
}

PlaybackId SonavoxAudioAssist::PlaySoundSeek(int32_t cueId, AudioSourceType type, float ratio) {
  if (!m_manager) return invalidPlayback;
  const std::string cue = m_manager->GetCue(cueId);
  // The duration is in seconds, so 4 s with a ratio of 0.25 gives 1000 ms. Without a collection it
  // is -1, but then the cue isn't found either and nothing plays.
  const auto startTimeMs = static_cast<int64_t>(std::floor(m_manager->GetCueDuration(cue) * 1000 * ratio));
  return PlaySoundSeek(cue, type, startTimeMs);
}

// ---- Stopping

template <class F> void SonavoxAudioAssist::StopWhere(F&& isMeant, bool release) {
  const auto engine = AudioEngine::Instance();
  for (size_t i = m_cachePb.size(); i-- > 0;) {
    if (!isMeant(*m_cachePb[i])) continue;
    if (engine) engine->Stop(m_cachePb[i]->Playback, release);
    Untrack(i);
  }
}

void SonavoxAudioAssist::StopSound(PlaybackId playbackId) {
  StopWhere([&](const PlaybackInfo& info) { return info.Playback == playbackId; });
  if (Subtitle) Subtitle->Stop(SubtitleShow::anyRun);
}

void SonavoxAudioAssist::StopSound(const std::string& logicName) {
  const auto entry = std::ranges::find(ListAudio, logicName, &AudioDataForAssit::LogicName);
  // Stopping goes by cue, so it ends every tracked sound of that cue, even one started by cue name
  // or through another entry.
  if (entry != ListAudio.end()) StopSoundByCue(entry->CueName, true);
}

void SonavoxAudioAssist::StopSoundByCue(const std::string& cue, bool ignoreRule) {
  StopWhere([&](const PlaybackInfo& info) { return info.Info.Name == cue && (ignoreRule || info.StopRightNow); });
}

void SonavoxAudioAssist::StopSoundNormal() {
  StopWhere([](const PlaybackInfo& info) { return info.StopRightNow; });
}

void SonavoxAudioAssist::StopSoundAll(bool all) {
  const auto isKept = [&](const PlaybackInfo& info) {
    // A part matches anywhere in the name: "amb" spares "city_amb_night". When `all` is set,
    // nothing is spared.
    return std::ranges::any_of(StopKeepCues,
                               [&](const std::string& part) { return info.Info.Name.find(part) != std::string::npos; });
  };
  StopWhere([&](const PlaybackInfo& info) { return all || !isKept(info); }, false);
  if (Subtitle) Subtitle->Stop(SubtitleShow::anyRun);
}

void SonavoxAudioAssist::PauseSoundAll(bool pause) {
  const auto engine = AudioEngine::Instance();
  for (const Ref<PlaybackInfo>& info : m_cachePb) {
    if (engine) engine->Pause(info->Playback, pause);
  }
  if (Subtitle) Subtitle->Pause(pause);
}

void SonavoxAudioAssist::PauseSound(bool pause, PlaybackId playbackId) {
  const auto engine = AudioEngine::Instance();
  // The lookup limits this to sounds still tracked here. For another component's playback, neither
  // the sound nor the subtitle changes.
  if (!GetPlaybackInfo(playbackId) || !engine) return;
  engine->Pause(playbackId, pause);
  if (Subtitle) Subtitle->Pause(pause);
}

Ptr<PlaybackInfo> SonavoxAudioAssist::GetPlaybackInfo(PlaybackId playbackId) const {
  const auto found = std::ranges::find_if(m_cachePb, [&](const auto& info) { return info->Playback == playbackId; });
  return found == m_cachePb.end() ? nullptr : Ptr<PlaybackInfo>(*found);
}

// ---- Labels and priority

void SonavoxAudioAssist::SetSelectorLabel(const std::string& label) {
  if (!m_manager) return;
  // Reaches only the 2D and 3D sources borrowed now; one borrowed later begins with Labels alone.
  m_manager->SetSelectorLabel(TwoDSource, label);
  m_manager->SetSelectorLabel(ThreeDSource, label);
}
void SonavoxAudioAssist::UnsetSelectorLabel(const std::string& label) {
  if (!m_manager) return;
  m_manager->UnsetSelectorLabel(TwoDSource, label);
  m_manager->UnsetSelectorLabel(ThreeDSource, label);
}

// What it stops stays in the list until it is found finished.
bool SonavoxAudioAssist::checkPriority(const CueInfo& newCue) {
  // Negative priorities take no part: such a new cue is let in at once, and such a running sound
  // neither blocks a new one nor is stopped.
  if (newCue.Priority < 0) return true;
  const auto engine = AudioEngine::Instance();
  for (const Ref<PlaybackInfo>& info : m_cachePb) {
    const int32_t priority = info->Info.Priority;
    // At equal priority PreFirst decides: a new cue of 3 against a running 3 is refused if it is
    // set, otherwise the running sound is stopped.
    if (priority > newCue.Priority || (priority == newCue.Priority && newCue.PreFirst)) return false;
    if (priority >= 0 && engine) engine->Stop(info->Playback);
  }
  return true;
}

}  // namespace zarn::Moxa::Sonavox
