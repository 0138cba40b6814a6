#pragma once

#include "app/audio/sonavox_audio_assist.h"
#include "engine/core/ordered_map.h"

namespace zarn::Moxa::Sonavox {

struct AudioDataForEffect : AudioDataBase {
  float Delay = 0;                // seconds from the start of the effect
  UNSAVED float RemainTime = 0;
};

// The sounds of an effect. They come from its target, or from the effect itself when there is none.
class EffectAudio : public Component {
 public:
  List<AudioDataForEffect> ListAudio;

  void Restart(Ptr<Transform> target);
  void PlayAudio(AudioDataForEffect& entry);
  void Stop();  // what may play to its end does so, on a target
  void Pause(bool pause);
  void SetTimeScale(float timeScale) { m_timeScale = timeScale; }

  HIDDEN void OnDisable() override;

 private:
  void Update() override;
  std::string CueOf(const AudioDataForEffect& entry) const;

  Ptr<Transform> m_target;
  Ptr<SonavoxAudioAssist> m_assist;
  bool m_selfAssist = false;
  OrderedMap<std::string, PlaybackId> m_mapCachePb;  // by the cue as the entry names it
  float m_timeScale = 1;
  bool m_paused = false;
};

}  // namespace zarn::Moxa::Sonavox
