#include "app/vfx/particle_tracker.h"

namespace zarn::Moxa::VFX {

void ParticleTracker::Restart(Ptr<IEffectContext>) {}
void ParticleTracker::Stop() { m_enabled = false; }
void ParticleTracker::Update() {}

}  // namespace zarn::Moxa::VFX
