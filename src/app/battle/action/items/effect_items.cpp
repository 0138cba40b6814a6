/*
 * Works out an action's opacity at a time, and copies effect, sound and curve items together with
 * their parts.
 */
#include "app/battle/action/items/effect_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

float AlphaGradientKeys::Evaluate(float time) const {
  if (alphaKeys.empty()) return 1;
  if (time <= alphaKeys.front().time) return alphaKeys.front().alpha;
  for (size_t i = 1; i < alphaKeys.size(); ++i) {
    const Key &left = alphaKeys[i - 1], &right = alphaKeys[i];
    // Keys must be in order of time. Skipping on equal times keeps the divisor above 0: from alpha
    // 1 at 0.2 to 0 at 0.6, time 0.3 gives 1 - 0.1 / 0.4 = 0.75.
    if (time >= right.time) continue;
    return left.alpha + (right.alpha - left.alpha) * (time - left.time) / (right.time - left.time);
  }
  return alphaKeys.back().alpha;
}

// Runs on copies too, where keys in Curve again replace what CurveFp holds.
void ActionValueCurve::ConvertCurves() { ConvertCurve(Curve, CurveFp); }

Ref<EffectObjectData> EffectObjectData::Clone() const { return CopyWithParts(*this); }
Ref<RemoveCustomDurationEffectData> RemoveCustomDurationEffectData::Clone() const { return CopyWithParts(*this); }
Ref<SonavoxAudio> SonavoxAudio::Clone() const { return CopyWithParts(*this); }
Ref<ActionValueCurve> ActionValueCurve::Clone() const { return CopyWithParts(*this); }

}  // namespace zarn
