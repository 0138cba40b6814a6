#pragma once

#include <optional>
#include <set>
#include <string>

#include "app/audio/audio_levels.h"
#include "app/audio/cue_sheet_state.h"
#include "app/audio/sonatom_source_ex.h"
#include "app/audio/sonavox_bgm_control.h"
#include "engine/audio/audio_collection.h"
#include "framework/core/singleton_behaviour.h"
#include "host/settings/settings_sections.h"

namespace zarn {
class SimpleConfig;
}

namespace zarn::Moxa::Sonavox {

// Every sound of the client goes through it. It knows the cues by name, loads their sheets when they are wanted,
// lends sources, and keeps what the player chose. Nothing here fails: what can't be played gives the invalid playback.
class SonavoxAudioManager : public Core::SingletonBehaviour<SonavoxAudioManager>, public Core::IAsyncInitSingleton {
 public:
  static constexpr PlaybackId InvalidPlayback = invalidPlayback;

  // Authored
  CueSheetLifeCheck CSLifeCheck;
  std::string AcfPath = "Audio/Sonatom_Project_Zarn.acf", DspSetting = "master";  // for scripts
  Ptr<GameObject> SonatomObj;
  float DefaultListenerZ = 0;  // in front of the own hero
  Ptr<SoundSource> UISoundSource;
  Ptr<SonavoxBgmControl> BgmControl;
  Ptr<SoundSource> FuncCueSource;
  Ptr<Listener> DefaultListener;
  Ptr<Transform> ContainerSource;
  List<std::string> DefaultCueSheets;  // always loaded
  Ref<Moxa::Sonavox::AudioSettings> AudioSettings = MakeRef<Moxa::Sonavox::AudioSettings>();

  PROPERTY Ptr<Moxa::Sonavox::AudioCollection> AudioCollection() const { return m_audioCollection; }
  Task<> InitAsync() override;

  // Muted, no new sound begins.
  UNSAVED bool ScriptMute = false, DeviceMute = false;
  PROPERTY bool MuteAll() const { return ScriptMute || DeviceMute; }
  void OnNativeVolumeChange(const std::string& jsonText);  // {"result": "0"} is silence

  // Cues
  std::string GetCueSheet(const std::string& cue) const;
  std::optional<CueInfo> GetCueInfo(const std::string& cue) const;
  HIDDEN const CueInfo* FindCue(const std::string& cue) const;  // until a language changes
  int32_t GetCueId(const std::string& cue) const;               // its number for scripts
  int32_t TsGetCueId(const std::string& cue) const { return GetCueId(cue); }
  int32_t GetAisacId(const std::string& aisac) const;
  int32_t TsGetAisacId(const std::string& aisac) const { return GetAisacId(aisac); }
  int32_t GetBlockId(const std::string& block) const;
  std::string GetCue(int32_t cueId) const;                      // empty when there is none
  float GetCueDuration(const std::string& cue) const;           // in seconds
  float TsGetCueDuration(int32_t cueId) const;
  std::string GetSelector(const std::string& label) const;
  static bool IsLoopAudio(const std::string& cueName, AudioSourceType type);

  // Playing
  PlaybackId PlaySoundUI(const std::string& cueName);
  PlaybackId TsPlaySoundUI(int32_t cueId);
  PlaybackId PlayFuncCue(const std::string& cueName);
  PlaybackId TsPlayFuncCue(int32_t cueId);
  PlaybackId PlaySound(Ptr<SoundSource> source, const std::string& cueName);
  PlaybackId TsPlaySound(Ptr<SoundSource> source, int32_t cueId);
  PlaybackId PlaySoundSeek(Ptr<SoundSource> source, const std::string& cueName, int64_t startTimeMs);
  void StopSound(PlaybackId playbackId);
  void StopSound(Ptr<SoundSource> source);
  void PauseSound(PlaybackId playbackId, bool pause);
  void PauseSound(Ptr<SoundSource> source, bool pause);
  static bool IsAudioAlive(PlaybackId playbackId);

  // Music
  PlaybackId PlaySoundBgm(const std::string& cue, const std::string& block);
  PlaybackId TsPlaySoundBgm(int32_t cueId, int32_t blockId);
  PlaybackId RevertBgm();
  void StopSoundBgm();
  std::array<std::string, 2> GetCurBgmInfo() const;  // cue and block
  float GetCurBgmPassTime() const;

  HIDDEN void ReportMissing(const std::string& cueName);

  // What playing consists of, for the music.
  HIDDEN bool CheckPlayValid(const std::string& cueName, std::string& cueSheet);
  HIDDEN PlaybackId PlaySoundImpl(Ptr<SoundSource> source, const std::string& cueSheet, const std::string& cueName);

  // Sources
  Ptr<SonatomSourceEx> GetSource(AudioSourceType type);
  void ReturnSource(Ptr<SonatomSourceEx> source);
  // Without a source, the music's.
  void SetAisacControl(Ptr<SoundSource> source, const std::string& aisac, float value);
  void TsSetAisacControl(Ptr<SoundSource> source, int32_t aisacId, float value);
  void SetSelectorLabel(Ptr<SoundSource> source, const std::string& label);
  void UnsetSelectorLabel(Ptr<SoundSource> source, const std::string& label);
  void ClearSelectorLabels(Ptr<SoundSource> source);

  // What hears them follows the camera, in the depth of the own hero.
  void ListenerFollow(Ptr<Transform> target) { m_listenerFollow = target; }
  UNSAVED Ptr<Transform> OwnHero;  // its view; the battle writes it

  HIDDEN void OnApplicationPause(bool paused) override { m_levels.isMinimized = paused; }
  HIDDEN void OnApplicationFocus(bool focus) override { m_levels.isFocused = focus; }

  // Settings
  void ApplyAudioSettings();
  void RestoreAudioSettings();
  void SetVolume(const std::string& category, float value);
  float GetVolume(const std::string& category);
  void SetCategoryLanguage(const std::string& category, const std::string& language);
  std::string GetCategoryLanguage(const std::string& category) const;
  void SetSelectorLabel(const std::string& label, bool isDefault, bool save);
  std::string GetDefaultSelectorLabel(const std::string& selector) const;

  // Presets are tables below the manager's object, each row a choice.
  int32_t GetVoiceSetting(const std::string& settingName);        // the row that fits what is set now, or 0
  std::string GetVoiceSettingStr(const std::string& settingName);  // its ID
  void SetVoiceSetting(const std::string& settingName, const std::string& option);
  void SetVoiceSetting(const std::string& settingName, int32_t option);

  // Cue sheets
  bool LoadCueSheet(const std::string& cueSheetName);    // whether its cues may be played now
  bool UnloadCueSheet(const std::string& cueSheetName);  // whether it is gone
  void UnloadAllCueSheet();
  void SetCueSheetHold(const std::string& cueSheetName, bool hold);
  bool IsCueSheetAlive(const std::string& cue, std::string& cueSheet) const;
  bool IsCueSheetIdle(const std::string& cueSheetName) const;

  // For tools that record what sounds.
  void StartRecord(const std::string&) {}
  void EndRecord(const std::string&) {}
  std::optional<OrderedMap<std::string, int32_t>> GetSourceCount() const { return std::nullopt; }

 protected:
  void UninitSingleton() override;

 private:
  void Update() override;
  void LoadCollection();
  void FollowListener();
  void FollowTargets();
  void RecycleSources();

  bool IsCueSheetNoLimit(const std::string& name) const;
  void AddCueSheet(const std::string& name);
  void RemoveCueSheet(const std::string& name);
  void ReleaseIdleCueSheets(const std::string& newcomer);
  bool TrySwitchCueSheetLanguage(const std::string& name, bool needReload);
  void UpdateCueSheetState(float delta);

  Ptr<SimpleConfig> FindPreset(const std::string& settingName) const;
  void ApplyPreset(const SimpleConfig& config, int32_t row);

  struct PooledSource {
    Ptr<SonatomSourceEx> source;
    SonatomSourceStatus status;
  };
  List<PooledSource> m_source2State;
  Ptr<Moxa::Sonavox::AudioCollection> m_audioCollection;
  Ptr<Transform> m_listenerFollow;
  OrderedMap<std::string, CueSheetState> m_cueSheet2State;
  List<std::string> m_tempCueSheets;
  std::set<std::string> missingCues;  // each is told once
  AudioLevels m_levels;
};

}  // namespace zarn::Moxa::Sonavox
