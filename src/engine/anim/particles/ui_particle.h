#pragma once

#include "engine/ui/graphics/ui_mesh.h"

namespace zarn {

class ParticleSystemRenderer;

// Draws the particles of the same object on its canvas, where a unit is one of the canvas.
class UIParticle : public UIMesh {
 public:
  HIDDEN const Mesh* ShownMesh() const override;

 private:
  mutable Ptr<ParticleSystemRenderer> particles;
  const Ref<Mesh> shown = MakeRef<Mesh>("Particles");
};

}  // namespace zarn
