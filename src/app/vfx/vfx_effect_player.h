#pragma once

#include "app/audio/audio_event_limiter.h"
#include "app/vfx/layer_info.h"
#include "app/vfx/playing_effect.h"

namespace zarn::Moxa::VFX {

// Plays one effect where it stands, and stops it when it is switched off.
class VFXEffectPlayer : public Component {
 public:
  Ref<EffectPlayParamEx> m_param = MakeRef<EffectPlayParamEx>();
  bool autoPlay = true;  // whenever it is enabled
  std::string m_soundName;
  bool m_playWithUISound = false;
  // Of the running battle, which writes it; sounds come with effects only there. It keeps them apart on phones.
  HIDDEN static inline Ptr<AudioEventLimiter> BattleSounds;

  virtual void PlayEffect(float timeScale = 1);
  void PlayEffectOnce(float timeScale = 1) { RestartEffect(timeScale, false); }
  void RestartEffect(float timeScale = 1, bool immediate = false);
  virtual void StopEffect(bool immediate = false, bool stopOnlyEnd = false);
  void SetEffectState(bool active);
  void PlaySound();
  float GetPhaseEndDuration() const;
  void RemoveUnusedTweens();
  PROPERTY Ptr<VFXEffectHub> Effect() const { return m_effect; }

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  static void StopAll(Ptr<VFXEffectPlayer> self, Ptr<VFXEffectHub> played, bool immediate, bool stopOnlyEnd);
  PlayingEffect m_effect;
};

// Marks the levels of detail in the templates of effects.
class VFXEffectLOD : public Component {};

}  // namespace zarn::Moxa::VFX
