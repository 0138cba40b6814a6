/*
 * Holds the tunable numbers for action points and declares the lookups over them. Its lists are
 * indexed by level, starting at 0; the plain getters return fields unchanged, while the per-level
 * functions also cope with levels outside the lists.
 */
#pragma once

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"

namespace zarn {

// The rules of the player's action points, which the statistics keep.
class ActionPointCalculationSetting : public DataAsset {
 public:
  float actionPointAddNormalAttack = 25, actionPointAddSkillAttack = 50;
  int32_t maxActionChainLength = 10;
  float actionPointCoolDownTimeThreshold = 8;
  // Its length, together with that of the thresholds, limits how many levels have a finite length.
  List<float> actionPointCostPerLevelPerSecond;
  List<int32_t> actionPointLevelThresholds;  // where each level starts; one more than there are levels
  float perfectDashCoolDownTime = 1;
  // Levels past the end use the last entry, and an empty list costs nothing.
  List<float> actionPointCostWhenBeHitPerLevel;
  bool EnableLog = false;

  static Ptr<ActionPointCalculationSetting> GetAsset();
  PROPERTY float ActionPointAddNormalAttack() const { return actionPointAddNormalAttack; }
  PROPERTY float ActionPointAddSkillAttack() const { return actionPointAddSkillAttack; }
  PROPERTY int32_t MaxActionChainLength() const { return maxActionChainLength; }
  PROPERTY float ActionPointCoolDownTimeThreshold() const { return actionPointCoolDownTimeThreshold; }
  PROPERTY const List<int32_t>& ActionPointLevelThresholds() const { return actionPointLevelThresholds; }
  PROPERTY float PerfectDashCoolDownTime() const { return perfectDashCoolDownTime; }

  float GetActionPointDecreasePerSecondForLevel(int32_t level) const;
  float GetActionPointCostWhenBeHitForLevel(int32_t level) const;
  // A level without an end returns the largest float, so lengths cannot simply be added up.
  float GetActionPointLengthForLevel(int32_t level) const;
  // Neighbouring thresholds must differ, because their difference is the divisor.
  float GetActionPointNormalizedProgress(float actionPoint, int32_t actionLevel) const;
  float GetActionPointShrinkMultiplierByLevelAndChainLengthAndDistance(int32_t level, int32_t chainLength,
                                                                       int32_t distance) const;
};

}  // namespace zarn
