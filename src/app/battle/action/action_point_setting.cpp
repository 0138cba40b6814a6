#include "app/battle/action/action_point_setting.h"

#include "app/battle/not_built.h"

namespace zarn {

Ptr<ActionPointCalculationSetting> ActionPointCalculationSetting::GetAsset() {
  NOT_BUILT("ActionPointCalculationSetting.GetAsset");
  return {};
}
float ActionPointCalculationSetting::GetActionPointDecreasePerSecondForLevel(int32_t) const {
  NOT_BUILT("ActionPointCalculationSetting.GetActionPointDecreasePerSecondForLevel");
  return {};
}
float ActionPointCalculationSetting::GetActionPointCostWhenBeHitForLevel(int32_t) const {
  NOT_BUILT("ActionPointCalculationSetting.GetActionPointCostWhenBeHitForLevel");
  return {};
}
float ActionPointCalculationSetting::GetActionPointLengthForLevel(int32_t) const {
  NOT_BUILT("ActionPointCalculationSetting.GetActionPointLengthForLevel");
  return {};
}
float ActionPointCalculationSetting::GetActionPointNormalizedProgress(float, int32_t) const {
  NOT_BUILT("ActionPointCalculationSetting.GetActionPointNormalizedProgress");
  return {};
}
float ActionPointCalculationSetting::GetActionPointShrinkMultiplierByLevelAndChainLengthAndDistance(int32_t, int32_t,
                                                                                                    int32_t) const {
  NOT_BUILT("ActionPointCalculationSetting.GetActionPointShrinkMultiplierByLevelAndChainLengthAndDistance");
  return {};
}

}  // namespace zarn
