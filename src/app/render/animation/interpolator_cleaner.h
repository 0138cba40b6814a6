#pragma once

namespace zarn::Moxa::VFXInterpolator {

// What interpolators remember of the properties that they have animated.
class InterpolatorCleaner {
 public:
  static void ClearReferenceCounterMap();  // of targets that are gone
  static void ResetAll();                  // and all keywords of materials
};

}  // namespace zarn::Moxa::VFXInterpolator
