/*
 * Plays an effect through the manager, with its sound, and remembers the hub so that it can be
 * stopped, restarted or asked for the length of its end. A restart stops before it plays. Enabling
 * and disabling the component take the same paths, but if the object itself has become inactive,
 * the stop waits for a frame.
 */
#include "app/vfx/vfx_effect_player.h"

#include "app/audio/sonavox_audio_manager.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "engine/core/wait.h"
#include "framework/native/criteria.h"

namespace zarn::Moxa::VFX {

// The default target is written into m_param, so it also holds for later plays.
void VFXEffectPlayer::PlayEffect(float timeScale) {
  if (const auto manager = VFXManager::Instance()) {
    if (!m_param->target) m_param->target = &transform();
    m_effect = manager->PlayEffect(*m_param, timeScale);
  }
  PlaySound();
}

void VFXEffectPlayer::PlaySound() {
  const auto sounds = Sonavox::SonavoxAudioManager::Instance();
  if (!BattleSounds || !sounds || m_soundName.empty()) return;
  if (Criteria::MobileOptimize) {
    if (!BattleSounds->Check(m_soundName)) return;
    BattleSounds->RecordPlayed(m_soundName);
  }
  if (m_playWithUISound) sounds->PlaySoundUI(m_soundName);
}

void VFXEffectPlayer::RestartEffect(float timeScale, bool immediate) {
  if (m_effect) StopEffect(immediate);
  PlayEffect(timeScale);
}

void VFXEffectPlayer::StopEffect(bool immediate, bool stopOnlyEnd) {
  // m_effect is emptied before the stop begins, so a call that leads back here does not stop the
  // same effect again.
  StopAll(this, std::exchange(m_effect, nullptr), immediate, stopOnlyEnd);
}

// Also what earlier plays have bound to the player, if that still exists.
void VFXEffectPlayer::StopAll(Ptr<VFXEffectPlayer> self, Ptr<VFXEffectHub> played, bool immediate, bool stopOnlyEnd) {
  const auto manager = VFXManager::Instance();
  if (manager) manager->StopEffect(played, immediate, stopOnlyEnd);
  if (!self) return;
  // Goes backwards and checks the count again, since a stop may take children away.
  for (int i = self->transform().childCount() - 1; i >= 0; --i) {
    if (i >= self->transform().childCount()) continue;
    const auto hub = self->transform().GetChild(i)->GetComponent<VFXEffectHub>();
    if (hub && hub != played) hub->Stop(immediate, stopOnlyEnd);
  }
}

void VFXEffectPlayer::SetEffectState(bool active) {
  if (active) RestartEffect();
  else StopEffect();
}

float VFXEffectPlayer::GetPhaseEndDuration() const { return m_effect ? m_effect->PhaseEndTime() : 0; }

void VFXEffectPlayer::RemoveUnusedTweens() {
  if (m_effect) m_effect->RemoveUnusedTweens();
}

void VFXEffectPlayer::OnEnable() {
  if (autoPlay && m_param) RestartEffect();
}

void VFXEffectPlayer::OnDisable() {
  if (gameObject().activeInHierarchy()) {
    StopEffect();
    return;
  }
  // Windows are often switched off and on within a frame. The effect outlives the player if that is being destroyed.
  [](Ptr<VFXEffectPlayer> self, PlayingEffect played) -> Task<> {
    // The lambda captures nothing, because its closure is gone once the wait begins; parameters
    // live on in the coroutine. The effect is passed separately, as it cannot be read from a
    // destroyed player.
    co_await WaitNextFrame();
    if (self && self->gameObject().activeInHierarchy()) co_return;
    if (self) self->StopEffect(true, true);
    else StopAll(nullptr, played, true, true);
  }(this, m_effect)
                                                             .Forget();
}

}  // namespace zarn::Moxa::VFX
