#include "app/battle/action/items/effect_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

float AlphaGradientKeys::Evaluate(float time) const {
  if (alphaKeys.empty()) return 1;
  if (time <= alphaKeys.front().time) return alphaKeys.front().alpha;
  for (size_t i = 1; i < alphaKeys.size(); ++i) {
    const Key &left = alphaKeys[i - 1], &right = alphaKeys[i];
    if (time >= right.time) continue;
    return left.alpha + (right.alpha - left.alpha) * (time - left.time) / (right.time - left.time);
  }
  return alphaKeys.back().alpha;
}

void ActionValueCurve::ConvertCurves() { ConvertCurve(Curve, CurveFp); }

Ref<EffectObjectData> EffectObjectData::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<RemoveCustomDurationEffectData> RemoveCustomDurationEffectData::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<SonavoxAudio> SonavoxAudio::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

}  // namespace zarn
