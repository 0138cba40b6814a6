#pragma once

#include "engine/ui/graphics/graphic.h"

namespace zarn {

// Draws on its canvas what the renderer of the same object would draw in the world.
class UIMesh : public Graphic {
 public:
  void Init();           // takes over from the renderer
  void ResetMaterial();  // it has got another one
  PROPERTY Ref<Material> Material() const { return sharedMaterial(); }
  PROPERTY Ref<Texture> mainTexture() const override;

  HIDDEN void PopulateMesh(MeshBuilder&) override {}
  HIDDEN const Mesh* ShownMesh() const override;
  HIDDEN Bounds LocalBounds() const override;  // of what it draws, however far that reaches over the rectangle
  HIDDEN void Awake() override { Init(); }
  HIDDEN void OnWillRender() override;

 private:
  Ptr<Renderer> FindRenderer() const;

  Ptr<MeshFilter> m_filter;
  Ptr<Renderer> m_renderer;
};

}  // namespace zarn
