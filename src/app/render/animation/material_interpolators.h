#pragma once

#include "app/render/animation/interpolator_kind.h"
#include "app/render/animation/material_variants.h"
#include "engine/gfx/texture.h"

namespace zarn::Moxa::VFXInterpolator {

// Settings that belong to a material.
class IMaterialVariantKey {
 public:
  virtual ~IMaterialVariantKey() = default;
};
template <class Settings> class MaterialSettings : public Settings, public IMaterialVariantKey {
 public:
  std::string propName;          // of the shader
  List<VariantToggle> toggles;   // keywords of the material while it is animated
};

class MaterialFloatInterpolator final
    : public InterpolatorKind<MaterialFloatInterpolator, MaterialSettings<WholeValueInterpolator<float>>,
                              InterpolatorTargetType::Material> {};
class MaterialColorInterpolator final
    : public InterpolatorKind<MaterialColorInterpolator, MaterialSettings<ChannelInterpolator<Color>>,
                              InterpolatorTargetType::Material> {};
class MaterialVector4Interpolator final
    : public InterpolatorKind<MaterialVector4Interpolator, MaterialSettings<ChannelInterpolator<Vector4>>,
                              InterpolatorTargetType::Material> {};

// Shows the end value where its curve is above 0, and the start value elsewhere.
class MaterialTextureInterpolator final
    : public InterpolatorKind<MaterialTextureInterpolator, MaterialSettings<WholeValueInterpolator<Ref<Texture>>>,
                              InterpolatorTargetType::Material> {};

}  // namespace zarn::Moxa::VFXInterpolator
