#pragma once

#include "app/audio/sonavox_audio_assist.h"

namespace zarn {

// Sounds where particles of its object hit something.
class ParticleCollisionAudio : public Component {
 public:
  Moxa::Sonavox::AudioDataBase Audio;
  float TimeInterval = 0.2f;  // real seconds between two sounds, at least

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnParticleCollision(GameObject& other) override;

 private:
  Ptr<Moxa::Sonavox::SonavoxAudioAssist> FindAssist();

  bool m_isLoopAudio = false;
  double m_lastColTime = 0;
  PlaybackId m_audioPb;
  Ptr<Moxa::Sonavox::SonavoxAudioAssist> m_assist;
};

}  // namespace zarn
