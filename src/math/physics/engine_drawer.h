#pragma once

#include "engine/gfx/renderer.h"

namespace zarn::CorvexPhysics::Hybrid {

// Shows what stands in the fixed-point world right now, each box in the colour of its layer. For developers:
// add it to any object.
class EngineDrawer : public Renderer {
 public:
  EngineDrawer();

  HIDDEN Shape Describe() const override;
  HIDDEN Bounds LocalBounds() const override;

 private:
  const Ref<Mesh> mesh = MakeRef<Mesh>("Boxes");
};

}  // namespace zarn::CorvexPhysics::Hybrid
