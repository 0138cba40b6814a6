/*
 * Finds cues in the collection, loads the sheets they need and plays them on the UI, music or
 * FuncCueSource source, or on one lent from a pool. Play calls pass CheckPlayValid and then
 * PlaySoundImpl, while music goes to BgmControl. InitAsync has to load the collection before a cue
 * can be found. Each update moves the listener first and recycles returned sources last. A lent
 * source is Busy, turns to WaitEnd when it is returned, and becomes Free again once it is silent.
 */
#include "app/audio/sonavox_audio_manager.h"

#include <cmath>

#include "engine/core/wait.h"
#include "engine/gfx/camera.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/locale/localization_manager.h"
#include "framework/native/native_interface.h"
#include "framework/time/clocks.h"
#include "host/settings/settings_manager.h"

namespace zarn::Moxa::Sonavox {

using Asset::AssetManagerBase;
using Localization::LocalizationManager;

namespace {

constexpr const char* cataloguePath = "Data/AudioCollection";
constexpr const char* logTag = "Sonavox";
constexpr int crowdedMs = 50;  // equal sounds of a crowd that begin within them are heard as one

}  // namespace

// ---- Start and end

Task<> SonavoxAudioManager::InitAsync() {
  // Held by the coroutine, so that the manager stays alive across the wait below.
  const Ref<SonavoxAudioManager> self(this);
  // From here on the player's settings and this manager share one object.
  if (const auto settings = SettingsManager::Instance()) settings->GameSettings->SetAudioSettings(AudioSettings);
  if (const Ptr<Transform> late = transform().Find("DelayInit")) late->gameObject().SetActive(true);
  co_await Delay(1);
  // Until this has run there is no collection, and CheckPlayValid refuses each cue.
  self->LoadCollection();
  if (self->BgmControl) self->BgmControl->Init();
  // Applied once by hand; the subscription that follows covers later replacements of the settings.
  self->ApplyAudioSettings();
  self->AudioSettings->OnReplaced.Add({self.Get(), &SonavoxAudioManager::ApplyAudioSettings});
  Native::NativeInterface::External_CheckVolume();
  for (const std::string& name : self->DefaultCueSheets) self->LoadCueSheet(name);
  if (const auto engine = AudioEngine::Instance()) engine->apart = crowdedMs;
  self->Init();
}

void SonavoxAudioManager::LoadCollection() {
  OrderedMap<std::string, std::string> languages;
  for (const auto& voice : AudioSettings->VoiceList) languages[voice.Category] = voice.Language;
  m_audioCollection = AssetManagerBase::Instance()->LoadAsset<Sonavox::AudioCollection>(cataloguePath, this);
  const Ref<LocalizationManager> texts = LocalizationManager::Instance();
  m_audioCollection->Load(texts ? texts->Language() : Sonavox::AudioCollection::defaultLanguage, languages);
}

void SonavoxAudioManager::UninitSingleton() {
  for (const PooledSource& pooled : m_source2State) {
    if (pooled.source) pooled.source->listener = nullptr;
  }
}

void SonavoxAudioManager::Update() {
  const float delta = GameTime::deltaTime();
  if (BgmControl) BgmControl->UpdateInfo(delta);
  FollowListener();
  FollowTargets();
  m_levels.Update();
  UpdateCueSheetState(delta);
  RecycleSources();
}

void SonavoxAudioManager::FollowListener() {
  if (!m_listenerFollow || !DefaultListener) return;
  Vector3 place = m_listenerFollow->position();
  // Depth is measured from the hero, not from the followed object: with that object at (5, 2,
  // -30), the hero at z 0 and DefaultListenerZ at -3, the listener lands at (5, 2, -3).
  if (OwnHero) place.z = OwnHero->position().z + DefaultListenerZ;
  DefaultListener->transform().SetPosition(place);
  const Ptr<Camera> camera = m_listenerFollow->GetComponent<Camera>();
  if (!camera) return;
  const Vector3 middle = m_listenerFollow->position();
  // The point is the middle of the view's right edge at the listener's depth, 27 in the example
  // above. Its x less the camera's x is half the visible width there. Without a camera the former
  // width stays.
  DefaultListener->halfWidth = camera->ViewportToWorldPoint({1, 0.5f, std::abs(place.z - middle.z)}).x - middle.x;
}

// What plays out after it was given back stays where it was: its target may serve somebody else by now.
void SonavoxAudioManager::FollowTargets() {
  for (const PooledSource& pooled : m_source2State) {
    if (pooled.status == SonatomSourceStatus::Busy && pooled.source) pooled.source->Follow();
  }
}

void SonavoxAudioManager::OnNativeVolumeChange(const std::string& jsonText) {
  try {
    const Json report = Json::Parse(jsonText);
    const Json* result = report.IsObject() ? report.Find("result") : nullptr;
    // The number 0 and the text "0" both mean mute. Valid JSON without a result clears DeviceMute,
    // while text that doesn't parse leaves it as it was.
    DeviceMute = result != nullptr && (result->IsText() ? result->ToText() : result->Write()) == "0";
  } catch (const JsonError&) {
    // Not a report.
  }
}

// ---- Cues

std::string SonavoxAudioManager::GetCueSheet(const std::string& cue) const {
  return m_audioCollection ? m_audioCollection->GetCueSheet(cue) : "";
}
const CueInfo* SonavoxAudioManager::FindCue(const std::string& cue) const {
  return m_audioCollection ? m_audioCollection->FindCue(cue) : nullptr;
}
std::optional<CueInfo> SonavoxAudioManager::GetCueInfo(const std::string& cue) const {
  const CueInfo* info = FindCue(cue);
  // Gives a copy, which stays the same if the collection's own entry changes later. The pointer
  // from FindCue would show such a change.
  return info != nullptr ? std::optional(*info) : std::nullopt;
}
int32_t SonavoxAudioManager::GetCueId(const std::string& cue) const {
  // Without a collection this gives 0, while the aisac and block lookups give -1, so one test
  // doesn't fit them all.
  return m_audioCollection ? m_audioCollection->GetCueNum(cue) : 0;
}
int32_t SonavoxAudioManager::GetAisacId(const std::string& aisac) const {
  return m_audioCollection ? m_audioCollection->GetAisacId(aisac) : -1;
}
int32_t SonavoxAudioManager::GetBlockId(const std::string& block) const {
  return m_audioCollection ? m_audioCollection->GetBlockId(block) : -1;
}
std::string SonavoxAudioManager::GetCue(int32_t cueId) const {
  return m_audioCollection ? m_audioCollection->GetCue(cueId) : "";
}
float SonavoxAudioManager::GetCueDuration(const std::string& cue) const {
  return m_audioCollection ? m_audioCollection->GetCueDuration(cue) : -1;
}
float SonavoxAudioManager::TsGetCueDuration(int32_t cueId) const {
  const std::string cue = GetCue(cueId);
  return cue.empty() ? -1 : GetCueDuration(cue);
}
std::string SonavoxAudioManager::GetSelector(const std::string& label) const {
  return m_audioCollection ? m_audioCollection->GetSelector(label) : "";
}

bool SonavoxAudioManager::IsLoopAudio(const std::string& cueName, AudioSourceType type) {
  // The mark counts anywhere in the name, so "rain_loop_02" is a loop too. Music counts as one
  // whatever its name.
  return type == AudioSourceType::Bgm || cueName.find("_loop") != std::string::npos;
}

// ---- Playing

bool SonavoxAudioManager::CheckPlayValid(const std::string& cueName, std::string& cueSheet) {
  cueSheet.clear();
  if (MuteAll() || cueName.empty() || !m_audioCollection) return false;
  // A virtual cue passes with cueSheet left empty, so callers can't take a true result to mean
  // that a sheet is loaded.
  if (m_audioCollection->IsVirtual(cueName)) return true;
  cueSheet = GetCueSheet(cueName);
  if (!cueSheet.empty()) return LoadCueSheet(cueSheet);
  ReportMissing(cueName);
  return false;
}

void SonavoxAudioManager::ReportMissing(const std::string& cueName) {
  if (m_audioCollection && m_audioCollection->IsVirtual(cueName)) return;
  // The insertion tells whether the name is new, so a missing cue is logged once however often it
  // is asked for.
  if (missingCues.insert(cueName).second) Debug::LogTool::LogError(logTag, "there is no cue " + cueName);
}

PlaybackId SonavoxAudioManager::PlaySoundImpl(Ptr<SoundSource> source, const std::string& cueSheet,
                                              const std::string& cueName) {
  const CueInfo* info = FindCue(cueName);
  // A cue that passed CheckPlayValid as virtual may have no entry here; then nothing plays.
  if (info == nullptr || !source) return InvalidPlayback;
  if (CueSheetState* state = m_cueSheet2State.Find(cueSheet)) state->IdleTime = 0;
  return source->Play(cueSheet, info->Id);
}

PlaybackId SonavoxAudioManager::PlaySoundUI(const std::string& cueName) {
  std::string cueSheet;
  return CheckPlayValid(cueName, cueSheet) ? PlaySoundImpl(UISoundSource, cueSheet, cueName) : InvalidPlayback;
}

PlaybackId SonavoxAudioManager::PlayFuncCue(const std::string& cueName) {
  std::string cueSheet;
  if (!CheckPlayValid(cueName, cueSheet)) return InvalidPlayback;
  const PlaybackId playback = PlaySoundImpl(FuncCueSource, cueSheet, cueName);
  // Told only after the cue has begun, so a refused play leaves the music alone.
  if (playback != InvalidPlayback && BgmControl) BgmControl->HandleFuncCue(cueName);
  return playback;
}

PlaybackId SonavoxAudioManager::PlaySound(Ptr<SoundSource> source, const std::string& cueName) {
  std::string cueSheet;
  if (!source || !CheckPlayValid(cueName, cueSheet)) return InvalidPlayback;
  // Music takes its own path, so that BgmControl learns of a cue that is meant for its source.
  // Playing it here directly would go past it.
  if (BgmControl && BgmControl->IsBgmSource(source)) return PlaySoundBgm(cueName, "");
  return PlaySoundImpl(source, cueSheet, cueName);
}

PlaybackId SonavoxAudioManager::PlaySoundSeek(Ptr<SoundSource> source, const std::string& cueName, int64_t startTimeMs) {
  std::string cueSheet;
  if (!source || !CheckPlayValid(cueName, cueSheet)) return InvalidPlayback;
  // The source keeps the start time, so it must be set before the play. If no sound took it up, it
  // would wait for the next cue, hence the reset afterwards.
  source->SetStartTime(startTimeMs);
  const PlaybackId playback = PlaySoundImpl(source, cueSheet, cueName);
  source->SetStartTime(0);  // a cue without sound has not used it
  return playback;
}

PlaybackId SonavoxAudioManager::TsPlaySoundUI(int32_t cueId) { return PlaySoundUI(GetCue(cueId)); }
PlaybackId SonavoxAudioManager::TsPlayFuncCue(int32_t cueId) { return PlayFuncCue(GetCue(cueId)); }
PlaybackId SonavoxAudioManager::TsPlaySound(Ptr<SoundSource> source, int32_t cueId) {
  return PlaySound(source, GetCue(cueId));
}

void SonavoxAudioManager::StopSound(PlaybackId playbackId) {
  if (const auto engine = AudioEngine::Instance()) engine->Stop(playbackId);
}
void SonavoxAudioManager::StopSound(Ptr<SoundSource> source) {
  if (source) source->Stop();
}
void SonavoxAudioManager::PauseSound(PlaybackId playbackId, bool pause) {
  if (const auto engine = AudioEngine::Instance()) engine->Pause(playbackId, pause);
}
void SonavoxAudioManager::PauseSound(Ptr<SoundSource> source, bool pause) {
  if (source) source->Pause(pause);
}

bool SonavoxAudioManager::IsAudioAlive(PlaybackId playbackId) {
  const auto engine = AudioEngine::Instance();
  // Any status but Removed counts as alive. Without an engine nothing does, and a component's
  // DropFinished then clears its whole list.
  return engine && playbackId != InvalidPlayback && engine->StatusOf(playbackId) != PlaybackStatus::Removed;
}

// ---- Music

PlaybackId SonavoxAudioManager::PlaySoundBgm(const std::string& cue, const std::string& block) {
  return BgmControl ? BgmControl->Play(cue, block) : InvalidPlayback;
}
PlaybackId SonavoxAudioManager::TsPlaySoundBgm(int32_t cueId, int32_t blockId) {
  return PlaySoundBgm(GetCue(cueId), m_audioCollection ? m_audioCollection->GetBlock(cueId, blockId) : "");
}
PlaybackId SonavoxAudioManager::RevertBgm() { return BgmControl ? BgmControl->Revert() : InvalidPlayback; }
void SonavoxAudioManager::StopSoundBgm() {
  if (BgmControl) BgmControl->Stop();
}
std::array<std::string, 2> SonavoxAudioManager::GetCurBgmInfo() const {
  return BgmControl ? BgmControl->GetCurBgmInfo() : std::array<std::string, 2>();
}
float SonavoxAudioManager::GetCurBgmPassTime() const { return BgmControl ? BgmControl->GetCurBgmPassTime() : 0; }

// ---- Sources

Ptr<SonatomSourceEx> SonavoxAudioManager::GetSource(AudioSourceType type) {
  const bool is3D = type == AudioSourceType::ThreeD;
  const Ptr<Listener> listener = is3D ? DefaultListener : nullptr;
  for (PooledSource& pooled : m_source2State) {
    // A source in WaitEnd is passed over too, as it may still be playing out for its former
    // borrower.
    if (pooled.status != SonatomSourceStatus::Free || !pooled.source) continue;
    // RecycleSources had switched it off. Its mode and listener are set anew as well, since the
    // last borrower may have needed the other kind.
    pooled.source->SetEnabled(true);
    pooled.source->is3D = is3D;
    pooled.source->listener = listener;
    pooled.status = SonatomSourceStatus::Busy;
    return pooled.source;
  }
  const Ptr<GameObject> holder = GameObject::Create("AudioSource");
  holder->transform().SetParent(ContainerSource ? ContainerSource : Ptr<Transform>(&transform()), false);
  const Ptr<SonatomSourceEx> source = holder->AddComponent<SonatomSourceEx>();
  source->is3D = is3D;
  source->Init(listener, type == AudioSourceType::Raw);
  m_source2State.push_back({source, SonatomSourceStatus::Busy});
  return source;
}

void SonavoxAudioManager::ReturnSource(Ptr<SonatomSourceEx> source) {
  if (!source) return;
  // The next borrower must not inherit a volume set by this one.
  source->volume = 1;
  for (PooledSource& pooled : m_source2State) {
    // Nothing is stopped here: the sound may run out, and RecycleSources frees the source at a
    // later update.
    if (pooled.source.Get() == source.Get()) pooled.status = SonatomSourceStatus::WaitEnd;
  }
}

// Sources that are silent by now may be lent again.
void SonavoxAudioManager::RecycleSources() {
  for (PooledSource& pooled : m_source2State) {
    if (pooled.status != SonatomSourceStatus::WaitEnd || !pooled.source) continue;
    const SourceStatus status = pooled.source->status();
    // Labels, controls and target are cleared only past this check, so a sound that is playing out
    // keeps them to its end.
    if (status == SourceStatus::Preparing || status == SourceStatus::Playing) continue;
    ClearSelectorLabels(pooled.source);
    pooled.source->ClearControls();
    pooled.source->Target = nullptr;
    pooled.status = SonatomSourceStatus::Free;
    pooled.source->SetEnabled(false);
  }
}

void SonavoxAudioManager::SetAisacControl(Ptr<SoundSource> source, const std::string& aisac, float value) {
  // A null source stands for the music, so callers with optional sources have to test them first
  // or they would change the music.
  if (!source && BgmControl) source = BgmControl->Source;
  if (source && !aisac.empty()) source->SetControl(aisac, value);
}
void SonavoxAudioManager::TsSetAisacControl(Ptr<SoundSource> source, int32_t aisacId, float value) {
  if (m_audioCollection) SetAisacControl(source, m_audioCollection->GetAisac(aisacId), value);
}

void SonavoxAudioManager::SetSelectorLabel(Ptr<SoundSource> source, const std::string& label) {
  const std::string selector = source && !label.empty() ? GetSelector(label) : "";
  if (selector.empty()) return;
  source->SetLabel(selector, label);
  source->UpdateAll();
}
void SonavoxAudioManager::UnsetSelectorLabel(Ptr<SoundSource> source, const std::string& label) {
  const std::string selector = source && !label.empty() ? GetSelector(label) : "";
  if (selector.empty()) return;
  // Only the selector is passed on, so the given label serves to find it and isn't compared with
  // the one now set.
  source->UnsetLabel(selector);
  source->UpdateAll();
}
void SonavoxAudioManager::ClearSelectorLabels(Ptr<SoundSource> source) {
  if (!source) return;
  source->ClearLabels();
  source->UpdateAll();
}

}  // namespace zarn::Moxa::Sonavox
