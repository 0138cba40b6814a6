/*
 * Forwards frame callbacks to DoUpdate unless paused, and stores a new time scale before
 * UpdateTimeScale, since overrides read it from m_timeScale.
 */
#include "app/vfx/vfx_effect_base.h"

#include "framework/time/clocks.h"

namespace zarn::Moxa::VFX {

void VFXEffectBase::SetTimeScale(float scale) {
  m_timeScale = scale;
  UpdateTimeScale();
}

void VFXEffectBase::Update() {
  if (!m_paused) DoUpdate(false, GameTime::deltaTime());
}
void VFXEffectBase::LateUpdate() {
  if (!m_paused) DoUpdate(true, GameTime::deltaTime());
}

void VFXEffectBase::OnEnable() {
  if (m_autoPlay) Restart(nullptr);
}

}  // namespace zarn::Moxa::VFX
