#include "app/battle/action/items/switch_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

Ref<ActionSwitchData> ActionSwitchData::Clone() const {
  auto copy = CopyItem(*this);
  copy->TimeCheck = CopyOf(TimeCheck);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<CollisionSwitchWithTime> CollisionSwitchWithTime::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<ActionRaycastWithTime> ActionRaycastWithTime::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  copy->Raycast = CopyOf(Raycast);
  return copy;
}

}  // namespace zarn
