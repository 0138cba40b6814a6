#pragma once

#include "app/render/light/light_info.h"
#include "app/render/light/zarn_shadowed_light.h"

namespace zarn {

// A light of the stage: its mesh, drawn into the light maps. With a Light2D::MeshBuilder it has any shape.
class ZarnLight : public ZarnShadowedLight {
 public:
  using LightInfo = zarn::LightInfo;

  LightInfo Light;
  int32_t m_order = 0;

  PROPERTY NAMED("Order") int32_t SortingOrder() const { return m_order; }
  void SetSortingOrder(int32_t order) { m_order = std::clamp(order, -200, 400); }

  void UpdateMat();  // after a change
  HIDDEN bool UsesShadow() const override { return Light.UseShadow; }
  HIDDEN void Start() override;

 private:
  // True when the materials are this light's to fill, false when they are those of an equal one.
  bool TryInstanceMaterial(List<Ref<Material>>& materials);

  bool isSharing = false;  // its materials with equal lights
};

}  // namespace zarn
