/*
 * Supplies the standard values for a ribbon's motion and blends two sets of them.
 */
#include "app/render/ribbon/skeleton_ribbon_config.h"

namespace zarn {

const RibbonAnimConfig& RibbonAnimConfig::Default() {
  static const RibbonAnimConfig standard;
  return standard;
}

RibbonAnimConfig RibbonAnimConfig::Lerp(const RibbonAnimConfig& a, const RibbonAnimConfig& b, float t) {
  RibbonAnimConfig result;
  // These three start at 1 and have to be cleared; the other fields left out of the blend are zero
  // or empty already.
  result.Weight = result.LengthScale = result.FlowEffectFactor = 0;
  for (const auto field :
       {&RibbonAnimConfig::WaveAmplitude, &RibbonAnimConfig::WaveAmplitudeChg, &RibbonAnimConfig::WaveLength,
        &RibbonAnimConfig::WaveMoveSpeed, &RibbonAnimConfig::MaxBendAngle, &RibbonAnimConfig::BendingDamping,
        &RibbonAnimConfig::VelDamping, &RibbonAnimConfig::ElasticDamping}) {
    // Lengths of 2 and 4 at 0.25 give 2.5; t isn't clamped.
    result.*field = a.*field * (1 - t) + b.*field * t;
  }
  return result;
}

}  // namespace zarn
