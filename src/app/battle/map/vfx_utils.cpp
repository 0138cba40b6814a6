/*
 * Helpers for effects: they copy particles between systems by way of a buffer, set a particle
 * renderer's mesh, and show a sprite through a material.
 */
#include "app/battle/map/vfx_utils.h"

#include "engine/anim/particles/particle_system_renderer.h"

namespace zarn {

void VFXParticleBuffer::AppendFromParticleSystem(Ptr<ParticleSystem> source) {
  // Takes at most 128 in one call and adds them behind those already held.
  const List<Particle> living = source->GetParticles(MostAtOnce);
  Particles.insert(Particles.end(), living.begin(), living.end());
}

void VFXUtils::SetMeshToParticleSystem(Ptr<Transform> particles, Ptr<Mesh> mesh) {
  const auto renderer = particles ? particles->GetComponent<ParticleSystemRenderer>() : nullptr;
  if (renderer) renderer->mesh = Ref<Mesh>(mesh);
}

void VFXUtils::EmitParticles(Ptr<ParticleSystem> target, Ptr<VFXParticleBuffer> buffer) {
  // Changes a copy, so the same buffer can be emitted into several systems.
  for (Particle particle : buffer->Particles) {
    // Both are set to the target's longest lifetime, so a particle starts a full life however old
    // it was.
    particle.startLifetime = particle.remainingLifetime = target->startLifetime.constantMax;
    particle.startColor = Color32(target->startColor.color());
    target->EmitParticle(particle);
  }
}

void VFXUtils::SetSpriteToMeshMaterial(Ptr<Sprite> sprite, Ptr<Material> material) {
  if (!sprite || !material) return;
  const Rect part = sprite->uvRect();
  material->SetMainTexture(sprite->texture);
  // With a rectangle at x = 0.5 and a width of 0.25, mesh coordinates from 0 to 1 read the texture
  // from 0.5 to 0.75.
  material->SetTextureOffset("_MainTex", {part.x, part.y});
  material->SetTextureScale("_MainTex", {part.width, part.height});
}

}  // namespace zarn
