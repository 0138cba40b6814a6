#pragma once

#include "engine/gfx/renderer.h"

namespace zarn {

// Tells a renderer's own material where a light stands, and what it is like.
class DeferredLight : public Component {
 public:
  Ptr<Renderer> targetRenderer;
  Color lightColor{1, 1, 1, 1};
  float lightRange = 1;
  Vector3 lightOffset;

 protected:
  void Awake() override;

 private:
  void Update() override;
};

}  // namespace zarn
