#include "app/battle/action/items/effect_items.h"

#include "app/battle/not_built.h"

namespace zarn {

Ref<EffectObjectData> EffectObjectData::Clone() const {
  NOT_BUILT("EffectObjectData.Clone");
  return {};
}

Ref<RemoveCustomDurationEffectData> RemoveCustomDurationEffectData::Clone() const {
  NOT_BUILT("RemoveCustomDurationEffectData.Clone");
  return {};
}

Ref<SonavoxAudio> SonavoxAudio::Clone() const {
  NOT_BUILT("SonavoxAudio.Clone");
  return {};
}

float AlphaGradientKeys::Evaluate(float) const {
  NOT_BUILT("AlphaGradientKeys.Evaluate");
  return {};
}

}  // namespace zarn
