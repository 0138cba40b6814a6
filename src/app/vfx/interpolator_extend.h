#pragma once

#include "app/render/animation/interpolator_set.h"

namespace zarn::Moxa::VFX {

using InterpolatorList = List<Ref<VFXInterpolator::InterpolatorBase>>;

// Helpers for the lists of interpolators that elements of effects hold.
struct InterpolatorExtend {
  // Of the longest one that takes part; those that never end count for nothing.
  static float GetDuration(const InterpolatorList& interpolators) {
    float longest = 0;
    for (const auto& interpolator : interpolators) {
      if (interpolator && interpolator->enabled()) longest = std::max(longest, interpolator->GetTotalTime());
    }
    return longest;
  }
  static InterpolatorList CloneAllInterpolators(const InterpolatorList& interpolators) {
    InterpolatorList copies;
    for (const auto& interpolator : interpolators) copies.push_back(interpolator ? interpolator->Clone() : nullptr);
    return copies;
  }
};

}  // namespace zarn::Moxa::VFX
