#include "app/battle/actor/view/material_override.h"

#include "app/battle/not_built.h"

namespace zarn {

void MaterialColors::Apply(Ptr<Material>, Ptr<Object>) { ThrowNotBuilt("MaterialColors.Apply"); }

bool ActorMaterialOverride::TryGetOverride(int32_t, const std::string&, Ptr<MaterialColors>&) const {
  NOT_BUILT("ActorMaterialOverride.TryGetOverride");
  return {};
}
bool ActorMaterialOverride::TryGetOverride(int32_t, bool, Ptr<MaterialColors>&) const {
  NOT_BUILT("ActorMaterialOverride.TryGetOverride");
  return {};
}

bool AvatarSkinColors::TryGetOverride(int32_t, Ptr<General>&) const {
  NOT_BUILT("AvatarSkinColors.TryGetOverride");
  return {};
}

}  // namespace zarn
