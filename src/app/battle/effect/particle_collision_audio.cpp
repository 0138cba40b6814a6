/*
 * Plays a sound when particles collide, at most once per interval, and a looping one only once
 * until it is disabled. The component that plays it is looked up at the first sound and dropped on
 * disabling, so the next use finds its target anew.
 */
#include "app/battle/effect/particle_collision_audio.h"

#include "app/audio/sonavox_audio_manager.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/core/frame_time.h"

namespace zarn {

using Moxa::Sonavox::SonavoxAudioAssist;
using Moxa::Sonavox::SonavoxAudioManager;

void ParticleCollisionAudio::OnEnable() {
  m_isLoopAudio = SonavoxAudioManager::IsLoopAudio(Audio.CueName, Audio.Type);
  m_audioPb = SonavoxAudioManager::InvalidPlayback;
}

// It comes from what the effect plays on.
Ptr<SonavoxAudioAssist> ParticleCollisionAudio::FindAssist() {
  if (m_assist) return m_assist;
  const auto effect = GetComponentInParent<Moxa::VFX::VFXEffectHub>();
  const Ptr<Transform> target = effect ? effect->Param()->target : nullptr;
  return m_assist = (target ? target->gameObject() : gameObject()).GetOrAddComponent<SonavoxAudioAssist>();
}

void ParticleCollisionAudio::OnParticleCollision(GameObject&) {
  const bool isLooping = m_isLoopAudio && m_audioPb != SonavoxAudioManager::InvalidPlayback;
  // Real time, so slowing the game doesn't stretch the interval.
  const double now = FrameTime::realtimeSinceStartup;
  if (isLooping || now - m_lastColTime < TimeInterval) return;
  m_lastColTime = now;
  m_audioPb = FindAssist()->PlaySound(Audio.CueName, Audio.Type);
}

void ParticleCollisionAudio::OnDisable() {
  // Only a loop has to be stopped; other sounds play to their end.
  if (m_assist && m_isLoopAudio) m_assist->StopSound(m_audioPb);
  m_assist = nullptr;
  m_audioPb = SonavoxAudioManager::InvalidPlayback;
}

}  // namespace zarn
