#pragma once

#include "engine/anim/skeleton/skeleton_player.h"
#include "engine/ui/graphics/graphic.h"

namespace zarn {

// Shows a skeleton on a canvas, with one material: the graphic's own, unless there is one for the texture.
class SkeletonGraphic : public Graphic, public SkeletonPlayer {
 public:
  float unitsPerUnit = 100;  // of the canvas for one of the skeleton

  void SetCustomMaterial(Ref<Texture> texture, Ref<Material> material);
  Ref<Material> GetCustomMaterial(Ref<Texture> texture) const;

  PROPERTY Ref<Texture> mainTexture() const override { return texture; }
  HIDDEN void PopulateMesh(MeshBuilder& builder) override;
  HIDDEN void Awake() override;

 protected:
  void OnRebuilt() override;

 private:
  void Update() override;

  struct CustomMaterial {
    Ref<Texture> texture;
    Ref<Material> material;
  };
  std::vector<CustomMaterial> customMaterials;
  Ref<Texture> texture;
};

}  // namespace zarn
