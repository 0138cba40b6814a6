#pragma once

#include <optional>

#include "app/battle/action/conditions.h"
#include "engine/anim/curve/animation_curve.h"

namespace zarn {

// Parts of a copied item are copied as well, those that are missing stay so.
template <class T> Ref<T> CopyOf(const Ref<T>& part) { return part ? part->Clone() : Ref<T>(); }

// With parts of its own. Each kind of item has some of these.
template <class T> Ref<T> CopyWithParts(const T& item) {
  auto copy = CopyItem(item);
#define EACH(name) \
  if constexpr (requires { item.name->Clone(); }) copy->name = CopyOf(item.name);
  EACH(ConditionGroup)
  EACH(TimeConfig)
  EACH(TimeCheck)
  EACH(Box)
  EACH(Area)
  EACH(Motion)
  EACH(Position)
  EACH(Raycast)
  EACH(HitData)
  EACH(GrabEndHit)
#undef EACH
  if constexpr (requires { copy->ConvertCurves(); }) copy->ConvertCurves();
  return copy;
}

// A curve that is only given in fixed-point numbers stays as it is, and one that isn't given at all is 0.
inline void ConvertCurve(const AnimationCurve& drawn, std::optional<AnimationCurveFp>& curve) {
  if (!drawn.keys.empty() || (curve && curve->Keys().empty())) curve = AnimationCurveFp(drawn);
}

}  // namespace zarn
