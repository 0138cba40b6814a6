#pragma once

#include <string>

#include "engine/gfx/renderer.h"

namespace zarn::Moxa::Scene {

// Tints a renderer alone, not the others that share its material.
class MaterialColorChange : public Component {
 public:
  std::string colorTintName = "_TintColor";
  Color targetColor{1, 1, 1, 1};
  Ptr<Renderer> m_renderer;  // the one beside it, unless another is given

  void ChangeColor(Color color);

  HIDDEN void Awake() override { FindRenderer(); }
  HIDDEN void OnEnable() override;

 private:
  void FindRenderer();
};

}  // namespace zarn::Moxa::Scene
