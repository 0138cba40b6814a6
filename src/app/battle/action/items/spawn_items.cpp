/*
 * Clones a spawn item so that the copy's list of extra parameters gets entries of its own.
 */
#include "app/battle/action/items/spawn_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

Ref<AddRoleData> AddRoleData::Clone() const {
  auto copy = CopyWithParts(*this);
  for (Ref<AddRoleExtParam>& parameter : copy->ExtParams) parameter = CopyOf(parameter);
  return copy;
}

}  // namespace zarn
