#include "app/battle/action/items/switch_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

Ref<ActionSwitchData> ActionSwitchData::Clone() const {
  auto copy = MakeRef<ActionSwitchData>(*this);
  copy->TimeCheck = CopyOf(TimeCheck);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<CollisionSwitchWithTime> CollisionSwitchWithTime::Clone() const {
  auto copy = MakeRef<CollisionSwitchWithTime>(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<ActionRaycastWithTime> ActionRaycastWithTime::Clone() const {
  auto copy = MakeRef<ActionRaycastWithTime>(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  copy->Raycast = CopyOf(Raycast);
  return copy;
}

}  // namespace zarn
