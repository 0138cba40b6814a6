/*
 * Refills one mesh of its own with the particles, in this object's local space, whenever the mesh
 * is asked for.
 */
#include "engine/anim/particles/ui_particle.h"

#include "engine/anim/particles/particle_system_renderer.h"
#include "engine/scene/game_object.h"

namespace zarn {

const Mesh* UIParticle::ShownMesh() const {
  if (!particles) particles = GetComponent<ParticleSystemRenderer>();
  if (!particles) return nullptr;
  particles->Fill(*shown, transform().worldToLocalMatrix());
  return shown.Get();
}

}  // namespace zarn
