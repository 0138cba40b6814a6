#pragma once

#include "engine/anim/particles/particle_system.h"
#include "engine/gfx/material.h"
#include "engine/gfx/sprite.h"
#include "engine/scene/transform.h"

namespace zarn {

// Particles on their way from one system to another.
class VFXParticleBuffer : public Object {
 public:
  static constexpr int32_t MostAtOnce = 128;

  List<Particle> Particles;

  PROPERTY int32_t Count() const { return Particles.Count(); }
  void Clear() { Particles.clear(); }
  void AppendFromParticleSystem(Ptr<ParticleSystem> source);
};

struct VFXUtils {
  static void SetMeshToParticleSystem(Ptr<Transform> particles, Ptr<Mesh> mesh);
  // Where they are and as they move, but with the life and the colour of those of `target`.
  static void EmitParticles(Ptr<ParticleSystem> target, Ptr<VFXParticleBuffer> buffer);
  // The material shows the sprite's piece of its texture.
  static void SetSpriteToMeshMaterial(Ptr<Sprite> sprite, Ptr<Material> material);
};

}  // namespace zarn
