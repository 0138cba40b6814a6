#pragma once

#include <optional>

#include "app/battle/action/conditions.h"
#include "engine/anim/curve/animation_curve.h"

namespace zarn {

// Parts of a copied item are copied as well, those that are missing stay so.
template <class T> Ref<T> CopyOf(const Ref<T>& part) { return part ? part->Clone() : Ref<T>(); }

// A curve that is only given in fixed-point numbers stays as it is.
inline void ConvertCurve(const AnimationCurve& drawn, std::optional<AnimationCurveFp>& curve) {
  if (!drawn.keys.empty()) curve = AnimationCurveFp(drawn);
}

}  // namespace zarn
