/*
 * Draws living particles towards a target point after an optional delay. Restart picks the target
 * and arms the delay, Update counts it down in scaled game time, and Pull then moves particles by
 * a fraction of their remaining distance.
 */
#include "app/vfx/particle_tracker.h"

#include "app/vfx/particle_collector.h"
#include "engine/anim/particles/particle_system.h"
#include "engine/scene/game_object.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::VFX {

void ParticleTracker::Restart(Ptr<IEffectContext> context) {
  if (!m_particleSystem) m_particleSystem = GetComponent<ParticleSystem>();
  if (const Ptr<ParticleCollector> collector = ParticleCollector::GetCollectorTransform(m_tag)) {
    // A zero offset on the collector counts as unset, and the tracker keeps its own.
    if (collector->m_offset != Vector2()) m_offset = collector->m_offset;
    m_targetTransform = &collector->transform();
  }
  m_prevPoint = context;
  m_eplased = 0;
  m_isWaiting = m_delay > 0;
  m_enabled = !m_isWaiting;
}

void ParticleTracker::Update() {
  if (m_isWaiting) {
    m_eplased += GameTime::deltaTime() * m_timeScale;
    if (m_eplased < m_delay) return;
    m_isWaiting = false;
    m_enabled = true;
  }
  if (m_enabled && m_particleSystem && m_targetTransform) Pull();
}

void ParticleTracker::Pull() {
  Vector3 target = m_targetTransform->position() + Vector3(m_offset, 0);
  ParticleSystem& system = *m_particleSystem;
  // The target starts in world space and must match the space of the particle positions. Custom
  // without a transform is treated as local.
  if (system.simulationSpace == ParticleSpace::Custom && system.customSimulationSpace) {
    target = system.customSimulationSpace->InverseTransformPoint(target);
  } else if (system.simulationSpace != ParticleSpace::World) {
    target = system.transform().InverseTransformPoint(target);
  }
  for (Particle& particle : system.Living()) {
    const float pull = std::clamp(m_curve.Evaluate(particle.age()), 0.0f, 1.0f);  // never past the target
    // With a pull of 0.5, a particle 8 units away is 4 away after one update and 2 after the next.
    particle.position = particle.position + (target - particle.position) * pull;
  }
}

}  // namespace zarn::Moxa::VFX
