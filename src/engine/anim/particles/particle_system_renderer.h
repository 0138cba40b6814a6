#pragma once

#include "engine/gfx/renderer.h"

namespace zarn {

class ParticleSystem;
struct Particle;

// Draws the particles of the object's ParticleSystem with its first material, and their trails with the second.
class ParticleSystemRenderer : public Renderer {
 public:
  ParticleSystemRenderer();

  Ref<Mesh> mesh;  // drawn for each particle; null: a square that faces the camera

  // Everything that is to be seen, moved from the world to another space.
  HIDDEN void Fill(Mesh& target, const Matrix4x4& fromWorld) const;

  HIDDEN Shape Describe() const override;
  HIDDEN Bounds LocalBounds() const override;

 private:
  const ParticleSystem* FindSystem() const;
  void AddParticle(Mesh& target, const Particle& particle, Vector3 place, Vector2 size, Color32 color) const;
  void AddTrail(Mesh& target, const ParticleSystem& shown, const Particle& particle, const Matrix4x4& toTarget) const;

  mutable Ptr<ParticleSystem> system;
  const Ref<Mesh> drawn = MakeRef<Mesh>("Particles");
};

}  // namespace zarn
