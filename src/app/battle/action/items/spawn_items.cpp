#include "app/battle/action/items/spawn_items.h"

#include "app/battle/not_built.h"

namespace zarn {

Ref<AddRoleData> AddRoleData::Clone() const {
  NOT_BUILT("AddRoleData.Clone");
  return {};
}

}  // namespace zarn
