#pragma once

#include "engine/gfx/renderer.h"

namespace zarn {

// Gives the object's renderer a copy of a material of its own.
class MaterialUpdater : public Component {
 public:
  Ref<Material> m_originalMaterial;

  PROPERTY const Ref<Material>& OriginalMaterial() const { return m_originalMaterial; }
  void SetOriginalMaterial(Ref<Material> material);
  PROPERTY virtual Ptr<zarn::Renderer> Renderer() const = 0;
  void RefreshMaterial();
  HIDDEN void Start() override { RefreshMaterial(); }

 protected:
  virtual void AfterUpdateMaterial() {}
};

// Something that the light maps light.
class ZarnLit : public MaterialUpdater {
 public:
  Ptr<MeshFilter> m_mesh;
  Ptr<MeshRenderer> m_renderer;
  Ref<Texture> MainTex;
  Ref<Texture> BrightTex;
  float HighlightThickness = 1;

  PROPERTY Ptr<zarn::Renderer> Renderer() const override { return m_renderer; }
  void UpdateMat();
  void ApplyMesh(Ref<Mesh> mesh);
  HIDDEN void Start() override;
};

// A tinted picture that no light changes.
class UnlitObject : public Component {
 public:
  Ref<Texture> Mask;
  Color TintColor{1, 1, 1, 1};
  Ptr<MeshRenderer> m_renderer;
  BlendMode Src = BlendMode::SrcAlpha;
  BlendMode Dst = BlendMode::OneMinusSrcAlpha;

  void UpdateMat();
  HIDDEN void Start() override { UpdateMat(); }
};

}  // namespace zarn
