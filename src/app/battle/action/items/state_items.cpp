#include "app/battle/action/items/state_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

Ref<ActionAddBuff> ActionAddBuff::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<ActionRemoveBuff> ActionRemoveBuff::Clone() const {
  auto copy = CopyItem(*this);
  copy->TimeConfig = CopyOf(TimeConfig);
  return copy;
}

Ref<ActionAuroraWithTickRange> ActionAuroraWithTickRange::Clone() const {
  auto copy = CopyItem(*this);
  copy->TimeConfig = CopyOf(TimeConfig);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<ActionSkillMute> ActionSkillMute::Clone() const {
  auto copy = CopyItem(*this);
  copy->TimeConfig = CopyOf(TimeConfig);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  copy->MuteTime = {};  // until its action is prepared
  return copy;
}

Ref<ActionBehitBox> ActionBehitBox::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  copy->Box = CopyOf(Box);
  return copy;
}

Ref<ActionCollideBox> ActionCollideBox::Clone() const {
  auto copy = CopyItem(*this);
  copy->Box = CopyOf(Box);
  return copy;
}

Ref<ActionInvinciple> ActionInvinciple::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<ActionForceField> ActionForceField::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  copy->Area = CopyOf(Area);
  return copy;
}

Ref<ActionSetTarget> ActionSetTarget::Clone() const {
  auto copy = CopyItem(*this);
  copy->Box = CopyOf(Box);
  return copy;
}

Ref<ActionScriptCallWithTickRange> ActionScriptCallWithTickRange::Clone() const {
  auto copy = CopyItem(*this);
  copy->TimeConfig = CopyOf(TimeConfig);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

Ref<ActionBehitNotifyData> ActionBehitNotifyData::Clone() const {
  auto copy = CopyItem(*this);
  copy->ConditionGroup = CopyOf(ConditionGroup);
  return copy;
}

}  // namespace zarn
