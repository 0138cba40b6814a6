#pragma once

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"

namespace zarn {

// Where a ribbon hangs.
struct RibbonBoneConfig {
  std::string BoneName;  // its first bone; the first child of each follows
  float Phase = 0;       // of the wave, in cycles
  float RootAngle = 0;   // in which it flows, in degrees
};

// How ribbons move while certain animations play.
struct RibbonAnimConfig {
  List<std::string> AnimNames;  // empty: always
  float Weight = 1;             // against the animation's own pose
  float LengthScale = 1;
  float RootAngleBias = 0;      // added to the angle of the root
  float FlowAngle = 0;
  float FlowEffectFactor = 1;   // how strongly the wave pulls
  float WaveAmplitude = 0.2f;   // at the root
  float WaveAmplitudeChg = 0;   // more for each unit away from it
  float WaveLength = 2.5f;      // 0: nothing travels
  float WaveMoveSpeed = 1;
  float MaxBendAngle = 0;       // of a bone against the one before, in degrees
  float BendingDamping = 20;    // these three for each second
  float VelDamping = 30;
  float ElasticDamping = 0;

  static const RibbonAnimConfig& Default();
  // Between waves, bends and dampings; the rest is zero.
  static RibbonAnimConfig Lerp(const RibbonAnimConfig& a, const RibbonAnimConfig& b, float t);
};

struct RibbonConfig {
  List<RibbonBoneConfig> Bones;      // one ribbon each
  List<RibbonAnimConfig> AnimCfgs;   // the first that fits counts

  static RibbonAnimConfig AddAnimCfgItem() { return RibbonAnimConfig::Default(); }
};

// Hair, tails and scarves of a skeleton.
class SkeletonRibbonConfig : public DataAsset {
 public:
  List<RibbonConfig> Configs;
};

// Which slots of a skeleton other things can stand between.
class SkeletonExtConfig : public DataAsset {
 public:
  bool SeparatorEnabled = false;
  List<std::string> SeparatorSlotNames;
  int32_t SeparatorOrderIncrement = 2;
};

}  // namespace zarn
