/*
 * Answers per-level questions about action points from the lists of a loaded asset: the drain per
 * second, the loss on being hit, the length of a level and the progress within it. Levels outside
 * the lists do not fail: costs clamp to the nearest entry, while a level without an end gets a
 * practically endless length, by which the progress is then divided.
 */
#include "app/battle/action/action_point_setting.h"

#include <algorithm>
#include <limits>

#include "app/battle/data_assets.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Levels beyond the list have the last value.
float ForLevel(const List<float>& values, int32_t level) {
  // Tested first because clamping needs at least one entry; a negative level then takes the first
  // value.
  if (values.empty()) return 0;
  return values[std::clamp(level, 0, values.Count() - 1)];
}

}  // namespace

Ptr<ActionPointCalculationSetting> ActionPointCalculationSetting::GetAsset() {
  return LoadBattleData<ActionPointCalculationSetting>("Actor/ActionPointCalculationSetting");
}

float ActionPointCalculationSetting::GetActionPointDecreasePerSecondForLevel(int32_t level) const {
  FSP_TRACK(2540, level);
  return ForLevel(actionPointCostPerLevelPerSecond, level);
}

float ActionPointCalculationSetting::GetActionPointCostWhenBeHitForLevel(int32_t level) const {
  FSP_TRACK(2539, level);
  return ForLevel(actionPointCostWhenBeHitPerLevel, level);
}

float ActionPointCalculationSetting::GetActionPointLengthForLevel(int32_t level) const {
  FSP_TRACK(2538, level);
  // A level needs a cost and both of its thresholds. With three costs and thresholds 0, 100 and
  // 250 there are two levels: level 1 is 150 long, and level 2 gets the largest float.
  const int32_t levels = std::min(actionPointCostPerLevelPerSecond.Count(), actionPointLevelThresholds.Count() - 1);
  if (level < 0 || level >= levels) return std::numeric_limits<float>::max();
  return static_cast<float>(actionPointLevelThresholds[level + 1] - actionPointLevelThresholds[level]);
}

float ActionPointCalculationSetting::GetActionPointNormalizedProgress(float actionPoint, int32_t actionLevel) const {
  FSP_TRACK(2537, actionLevel);
  if (actionPointLevelThresholds.empty()) return 0;
  const int32_t level = std::clamp(actionLevel, 0, actionPointLevelThresholds.Count() - 1);
  // The result is not clamped to the range 0 to 1. With those thresholds, 175 points at level 1
  // give 75 / 150 = 0.5; at level 2 the huge divisor leaves practically 0.
  return (actionPoint - static_cast<float>(actionPointLevelThresholds[level])) / GetActionPointLengthForLevel(level);
}

float ActionPointCalculationSetting::GetActionPointShrinkMultiplierByLevelAndChainLengthAndDistance(int32_t level,
                                                                                                    int32_t chainLength,
                                                                                                    int32_t distance) const {
  FSP_TRACK(2536, level, chainLength, distance);
  const float d = static_cast<float>(distance);
  // Chain length picks a straight line over distance: length 3 at distance 2 gives 0.05 * 2 + 0.2
  // = 0.3. Lengths below 1 or above 6 get a flat 0.75.
  switch (chainLength) {
    case 1: return 0.08f * d + 0.1f;
    case 2: return 0.05f * d + 0.15f;
    case 3: return 0.05f * d + 0.2f;
    case 4: return 0.05f * d + 0.3f;
    case 5: return 0.05f * d + 0.4f;
    case 6: return 0.1f * d + 0.6f;
    default: return 0.75f;
  }
}

}  // namespace zarn
