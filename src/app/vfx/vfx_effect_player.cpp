#include "app/vfx/vfx_effect_player.h"

#include "app/vfx/vfx_effect_hub.h"

namespace zarn::Moxa::VFX {

void VFXEffectPlayer::PlayEffect(float) {}
void VFXEffectPlayer::RestartEffect(float, bool) {}
void VFXEffectPlayer::StopEffect(bool, bool) {}
void VFXEffectPlayer::SetEffectState(bool) {}
void VFXEffectPlayer::PlaySound() {}
float VFXEffectPlayer::GetPhaseEndDuration() const { return m_effect ? m_effect->PhaseEndTime() : 0; }
void VFXEffectPlayer::RemoveUnusedTweens() {}
void VFXEffectPlayer::OnEnable() {}
void VFXEffectPlayer::OnDisable() {}

}  // namespace zarn::Moxa::VFX
