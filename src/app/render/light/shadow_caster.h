#pragma once

#include <vector>

#include "engine/gfx/renderer.h"

namespace zarn {

// While it is enabled, the object's renderer throws shadows. Its shader needs a second pass for that.
class ShadowCaster : public Component {
 public:
  PROPERTY Ptr<zarn::Renderer> Renderer() const { return _render; }
  HIDDEN static const std::vector<Ptr<zarn::Renderer>>& AllRenderers();  // in the order in which they came

  HIDDEN void Awake() override { _render = GetComponent<zarn::Renderer>(); }
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  Ptr<zarn::Renderer> _render;
};

}  // namespace zarn
