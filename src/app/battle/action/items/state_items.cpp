#include "app/battle/action/items/state_items.h"

#include "app/battle/not_built.h"

namespace zarn {

Ref<ActionAddBuff> ActionAddBuff::Clone() const {
  NOT_BUILT("ActionAddBuff.Clone");
  return {};
}

Ref<ActionRemoveBuff> ActionRemoveBuff::Clone() const {
  NOT_BUILT("ActionRemoveBuff.Clone");
  return {};
}

Ref<ActionAuroraWithTickRange> ActionAuroraWithTickRange::Clone() const {
  NOT_BUILT("ActionAuroraWithTickRange.Clone");
  return {};
}

Ref<ActionSkillMute> ActionSkillMute::Clone() const {
  NOT_BUILT("ActionSkillMute.Clone");
  return {};
}

Ref<ActionBehitBox> ActionBehitBox::Clone() const {
  NOT_BUILT("ActionBehitBox.Clone");
  return {};
}

Ref<ActionCollideBox> ActionCollideBox::Clone() const {
  NOT_BUILT("ActionCollideBox.Clone");
  return {};
}

Ref<ActionInvinciple> ActionInvinciple::Clone() const {
  NOT_BUILT("ActionInvinciple.Clone");
  return {};
}

Ref<ActionForceField> ActionForceField::Clone() const {
  NOT_BUILT("ActionForceField.Clone");
  return {};
}

Ref<ActionSetTarget> ActionSetTarget::Clone() const {
  NOT_BUILT("ActionSetTarget.Clone");
  return {};
}

Ref<ActionScriptCallWithTickRange> ActionScriptCallWithTickRange::Clone() const {
  NOT_BUILT("ActionScriptCallWithTickRange.Clone");
  return {};
}

Ref<ActionBehitNotifyData> ActionBehitNotifyData::Clone() const {
  NOT_BUILT("ActionBehitNotifyData.Clone");
  return {};
}

}  // namespace zarn
