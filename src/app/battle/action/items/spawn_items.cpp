#include "app/battle/action/items/spawn_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

Ref<AddRoleData> AddRoleData::Clone() const {
  auto copy = CopyItem(*this);
  copy->TimeConfig = CopyOf(TimeConfig);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  copy->Position = CopyOf(Position);
  for (Ref<AddRoleExtParam>& parameter : copy->ExtParams) parameter = CopyOf(parameter);
  return copy;
}

}  // namespace zarn
