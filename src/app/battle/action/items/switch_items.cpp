/*
 * Clones the switch items through CopyWithParts, since each holds references, such as TimeCheck or
 * Raycast, that a plain copy would share.
 */
#include "app/battle/action/items/switch_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

Ref<ActionSwitchData> ActionSwitchData::Clone() const { return CopyWithParts(*this); }
Ref<CollisionSwitchWithTime> CollisionSwitchWithTime::Clone() const { return CopyWithParts(*this); }
Ref<ActionRaycastWithTime> ActionRaycastWithTime::Clone() const { return CopyWithParts(*this); }

}  // namespace zarn
