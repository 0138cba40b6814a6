/*
 * Makes a particle system emit from the mesh that the effect context's renderer shows. Restart
 * looks up the renderer and its mesh filter when the context changes, and Sync, run then and on
 * late updates, copies position and mesh into the shape.
 */
#include "app/vfx/particle/sync_sprite_to_particle.h"

#include "engine/anim/particles/particle_system.h"
#include "engine/scene/game_object.h"

namespace zarn::Moxa::VFX {

void SyncSpriteToParticle::Restart(Ptr<IEffectContext> context) {
  m_followPosition = true;
  if (context == m_prevPoint) return;
  m_prevPoint = context;
  m_renderer = context ? context->GetRenderer() : nullptr;
  m_meshFilter = m_renderer ? m_renderer->GetComponent<MeshFilter>() : nullptr;
  if (m_particleSystem) m_particleSystem->shape.shapeType = ParticleShapeType::Mesh;
  Sync();
}

void SyncSpriteToParticle::DoUpdate(bool late, float) {
  if (late) Sync();
}

void SyncSpriteToParticle::Sync() {
  if (!m_particleSystem) return;
  ParticleShape& shape = m_particleSystem->shape;
  // The shape goes off before the checks below, so a lost renderer or mesh filter leaves it
  // disabled.
  shape.enabled = false;
  if (!m_renderer || !m_meshFilter) return;
  if (m_followPosition) m_particleSystem->transform().SetPosition(m_renderer->transform().position());
  const Ref<Mesh> mesh = m_meshFilter->sharedMesh;
  constexpr size_t triangle = 3;
  const bool isShown = mesh && mesh->isReadable && std::as_const(*mesh).Triangles().size() >= triangle;
  shape.enabled = isShown;
  shape.mesh = isShown ? mesh : nullptr;
}

void SyncSpriteToParticle::OnDisable() {
  if (m_particleSystem) m_particleSystem->shape.mesh = nullptr;
  m_renderer = nullptr;
  m_meshFilter = nullptr;
  // Forgetting the context makes the next Restart look the renderer up again, even for the same
  // context.
  m_prevPoint = nullptr;
}

}  // namespace zarn::Moxa::VFX
