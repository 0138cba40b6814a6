#pragma once

#include "engine/gfx/renderer.h"

namespace zarn {

// Lets the lights below it run through all colours; a touch changes their pace.
class LightControl : public Component {
 public:
  UNSAVED List<Ref<Material>> materials;
  float H = 0, S = 0, V = 0;
  float dt = 0.01f;
  float stepFactor = 1;
  float VDir = 1, SDir = 1;

  void SetDt(float pace) { dt = pace; }
  HIDDEN void Start() override;

 private:
  void Update() override;
  bool FindMaterials();

  bool wasTouched = false;
};

}  // namespace zarn
