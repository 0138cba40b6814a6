/*
 * Makes the copies of items that hold further objects, by giving the whole item to CopyWithParts.
 * The time setters of some of them write into a referenced TimeConfig, so two items that shared
 * one would move together.
 */
#include "app/battle/action/items/state_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

Ref<ActionAddBuff> ActionAddBuff::Clone() const { return CopyWithParts(*this); }
Ref<ActionRemoveBuff> ActionRemoveBuff::Clone() const { return CopyWithParts(*this); }
Ref<ActionAuroraWithTickRange> ActionAuroraWithTickRange::Clone() const { return CopyWithParts(*this); }

Ref<ActionSkillMute> ActionSkillMute::Clone() const {
  auto copy = CopyWithParts(*this);
  // MuteTime starts over with default values, which aren't the -1 of an unmuted group, so nothing
  // may rely on them before the preparation.
  copy->MuteTime = {};  // until its action is prepared
  return copy;
}

Ref<ActionBehitBox> ActionBehitBox::Clone() const { return CopyWithParts(*this); }
Ref<ActionCollideBox> ActionCollideBox::Clone() const { return CopyWithParts(*this); }
Ref<ActionInvinciple> ActionInvinciple::Clone() const { return CopyWithParts(*this); }
Ref<ActionForceField> ActionForceField::Clone() const { return CopyWithParts(*this); }
Ref<ActionSetTarget> ActionSetTarget::Clone() const { return CopyWithParts(*this); }
Ref<ActionScriptCallWithTickRange> ActionScriptCallWithTickRange::Clone() const { return CopyWithParts(*this); }
Ref<ActionBehitNotifyData> ActionBehitNotifyData::Clone() const { return CopyWithParts(*this); }

}  // namespace zarn
