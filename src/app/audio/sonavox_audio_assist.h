#pragma once

#include <string>

#include "app/audio/sonatom_source_ex.h"
#include "engine/audio/audio_collection.h"
#include "engine/core/list.h"

namespace zarn::Moxa::Sonavox {

class SonavoxAudioManager;
class SubtitleShow;

struct AudioDataBase {
  std::string CueName;
  AudioSourceType Type = AudioSourceType::ThreeD;
};

// An entry of a component's play list.
struct AudioDataForAssit : AudioDataBase {
  std::string LogicName;
};

// A sound that a component has started. Ask for it again after each stop: the records are used anew.
struct PlaybackInfo : Object {
  PlaybackId Playback = invalidPlayback;
  bool StopRightNow = false;  // others play to their end when the component lets go
  CueInfo Info;
};

// Gives an object sounds of its own. It borrows a source of each kind when it first needs one, and gives them back
// when it is disabled.
class SonavoxAudioAssist : public Component {
 public:
  bool Prepare3DSrc = false, Prepare2DSrc = false;  // already when it is enabled
  bool LightMode = false;                           // gives the sources back as soon as it is silent
  UNSAVED Ptr<SonatomSourceEx> ThreeDSource, TwoDSource, RawSource;
  bool SourceStopWhenRelease = false;               // then all ends that plays on them
  List<AudioDataForAssit> ListAudio;
  List<std::string> StopKeepCues;                   // parts of the names that `StopSoundAll` spares
  List<std::string> Labels;                         // of selectors, that its sources begin with
  bool AutoPlay = false;
  int32_t PlayIndex = 0;
  Ptr<SubtitleShow> Subtitle;
  bool AnimationMode = false;                       // an animation plays the list by these two
  bool AnimationPlay = false;

  // Sources
  Ptr<SonatomSourceEx> GetSource(AudioSourceType type) const;
  void SetSource(AudioSourceType type);
  void PrepareSource(bool is3D);
  void SetVolume(float volume, AudioSourceType sourceType);  // None: both
  PROPERTY bool SelfAudioOn() const;
  void Release();

  // Each gives the invalid playback when nothing plays.
  PlaybackId PlaySound(const std::string& cueName, AudioSourceType type);
  PlaybackId PlaySound(int32_t cueId, AudioSourceType type);
  PlaybackId PlaySound(int32_t index);                // of the list
  PlaybackId PlaySound(const std::string& logicName);
  void PlaySoundNoReturn(const std::string& logicName) { PlaySound(logicName); }
  void PlaySoundAll();
  PlaybackId PlaySound3D(const std::string& cueName) { return PlaySound(cueName, AudioSourceType::ThreeD); }
  PlaybackId PlaySound3D(int32_t cueId) { return PlaySound(cueId, AudioSourceType::ThreeD); }
  PlaybackId PlaySound2D(const std::string& cueName) { return PlaySound(cueName, AudioSourceType::TwoD); }
  PlaybackId PlaySound2D(int32_t cueId) { return PlaySound(cueId, AudioSourceType::TwoD); }
  PlaybackId PlaySoundSeek(const std::string& cueName, AudioSourceType type, int64_t startTimeMs);
  PlaybackId PlaySoundSeek(int32_t cueId, AudioSourceType type, int64_t startTimeMs);
  PlaybackId PlaySoundSeek(int32_t cueId, AudioSourceType type, float ratio);  // of the cue's length

  // Only what this component has started.
  void StopSound(PlaybackId playbackId);
  void StopSound(const std::string& logicName);
  void StopSoundByCue(const std::string& cue, bool ignoreRule);  // the rule spares what may play to its end
  void StopSoundNormal();
  void StopSoundAll(bool all);
  void PauseSoundAll(bool pause);
  void PauseSound(bool pause, PlaybackId playbackId);
  Ptr<PlaybackInfo> GetPlaybackInfo(PlaybackId playbackId) const;

  void SetSelectorLabel(const std::string& label);
  void UnsetSelectorLabel(const std::string& label);
  bool checkPriority(const CueInfo& newCue);

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnDestroy() override { Release(); }

 private:
  void Update() override;
  void Animate();
  void DropFinished();
  void ReturnSources();
  Ptr<SonatomSourceEx>* SlotOf(AudioSourceType type);
  Ptr<SonatomSourceEx> EnsureSource(AudioSourceType type);
  void Track(PlaybackId playback, Ref<PlaybackInfo> record, bool stopsRightNow);
  void Untrack(size_t index);
  template <class F> void StopWhere(F&& isMeant, bool release = true);

  List<Ref<PlaybackInfo>> m_cachePb;  // in the order in which they began
  bool m_occupyPlayer = false;
  Ptr<SonavoxAudioManager> m_manager;
  int32_t m_lastPlayIndex = -1;
  bool m_lastAnimationPlay = false;
};

}  // namespace zarn::Moxa::Sonavox
