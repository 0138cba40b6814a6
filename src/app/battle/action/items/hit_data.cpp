#include "app/battle/action/items/hit_data.h"

#include "app/battle/not_built.h"

namespace zarn {

Ref<BuffAddConfigForVictim> BuffAddConfigForVictim::Clone() const {
  NOT_BUILT("BuffAddConfigForVictim.Clone");
  return {};
}

Ref<VictimData> VictimData::Clone() const {
  NOT_BUILT("VictimData.Clone");
  return {};
}

bool ActionHitData::HasPassiveAction() const {
  NOT_BUILT("ActionHitData.HasPassiveAction");
  return {};
}
Ref<ActionHitData> ActionHitData::Clone() const {
  NOT_BUILT("ActionHitData.Clone");
  return {};
}

}  // namespace zarn
