#include "app/battle/action/items/switch_items.h"

#include "app/battle/not_built.h"

namespace zarn {

Ref<ActionSwitchData> ActionSwitchData::Clone() const {
  NOT_BUILT("ActionSwitchData.Clone");
  return {};
}

Ref<CollisionSwitchWithTime> CollisionSwitchWithTime::Clone() const {
  NOT_BUILT("CollisionSwitchWithTime.Clone");
  return {};
}

Ref<ActionRaycastWithTime> ActionRaycastWithTime::Clone() const {
  NOT_BUILT("ActionRaycastWithTime.Clone");
  return {};
}

}  // namespace zarn
