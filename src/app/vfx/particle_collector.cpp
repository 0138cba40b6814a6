/*
 * Registers a collector under its tag; a change of tag unregisters it first, while m_tag still
 * holds the old one.
 */
#include "app/vfx/particle_collector.h"

namespace zarn::Moxa::VFX {

void ParticleCollector::SetTag(const std::string& tag) {
  Unregister();
  m_tag = tag;
  Register();
}

void ParticleCollector::OnEnable() {
  Register();
  VFXEffectBase::OnEnable();
}

}  // namespace zarn::Moxa::VFX
