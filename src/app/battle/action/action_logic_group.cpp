#include "app/battle/action/action_logic_group.h"

#include "app/battle/not_built.h"

namespace zarn {

bool ActionLogicGroup::TryGet(const std::string&, Ptr<ActionLogicGroup>&) {
  NOT_BUILT("ActionLogicGroup.TryGet");
  return {};
}
const List<Ref<GameActionLogic>>& ActionLogicGroup::Actions() const { ThrowNotBuilt("ActionLogicGroup.Actions"); }
Ptr<GameActionLogic> ActionLogicGroup::FindAction(const std::string&) const {
  NOT_BUILT("ActionLogicGroup.FindAction");
  return {};
}
void ActionLogicGroup::ClearCache() { NOT_BUILT("ActionLogicGroup.ClearCache"); }
const std::string& ActionLogicGroup::ActionLogicGroupName() const {
  ThrowNotBuilt("ActionLogicGroup.ActionLogicGroupName");
}
Ptr<ActionLogicGroup> ActionLogicGroup::VarientSource() const {
  NOT_BUILT("ActionLogicGroup.VarientSource");
  return {};
}
std::string ActionLogicGroup::VarientSourceNameSource() const {
  NOT_BUILT("ActionLogicGroup.VarientSourceNameSource");
  return {};
}
bool ActionLogicGroup::IsSkelda() const {
  NOT_BUILT("ActionLogicGroup.IsSkelda");
  return {};
}
void ActionLogicGroup::OnLoaded() { NOT_BUILT("ActionLogicGroup.OnLoaded"); }

}  // namespace zarn
