/*
 * Gives access to an actor's actions by name, whether a group has its own list or is a variant
 * that takes another's. FindAction searches the list that Actions yields and keeps the answer
 * until ClearCache. The skeleton methods work on the entry chosen by CurSkeletonIndex.
 */
#include "app/battle/action/action_logic_group.h"

#include "app/battle/action/items/missing_parts.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "framework/debug/log_tool.h"

namespace zarn {

bool ActionLogicGroup::TryGet(const std::string& fileName, Ptr<ActionLogicGroup>& group) {
  return ActorResourceManager::TryGetActionLogicGroup(fileName, group);
}

const List<Ref<GameActionLogic>>& ActionLogicGroup::Actions() const {
  if (!IsVarient()) return _actions;
  // The groups visited so far, to notice a circle. If A varies B and B varies C, C's list is
  // returned; if B varies A, the error is logged and A's own list is used. A source that can't be
  // found ends the walk at the group reached.
  List<Ptr<const ActionLogicGroup>> passed{this};
  while (const Ptr<ActionLogicGroup> source = passed.back()->VarientSource()) {
    if (passed.Contains(source)) {
      Moxa::Debug::LogTool::LogError("Gameplay", "Action groups are variants of each other: " + name());
      return _actions;
    }
    passed.push_back(source);
  }
  return passed.back()->_actions;
}

// Of several actions with the same name the first wins. A miss is stored as null, so it isn't
// searched for again.
Ptr<GameActionLogic> ActionLogicGroup::FindAction(const std::string& name) const {
  if (const Ptr<GameActionLogic>* known = m_cacheAction.Find(name)) return *known;
  Ptr<GameActionLogic> found;
  for (const Ref<GameActionLogic>& action : Actions()) {
    if (action->Name != name) continue;
    found = action;
    break;
  }
  return m_cacheAction.Add(name, found);
}

void ActionLogicGroup::ClearCache() { m_cacheAction.clear(); }

const std::string& ActionLogicGroup::ActionLogicGroupName() const { return _overrideName.empty() ? name() : _overrideName; }

Ptr<ActionLogicGroup> ActionLogicGroup::VarientSource() const {
  Ptr<ActionLogicGroup> source;
  if (IsVarient()) TryGet(_varientOf, source);
  return source;
}

std::string ActionLogicGroup::VarientSourceNameSource() const {
  const Ptr<ActionLogicGroup> source = VarientSource();
  return source ? source->name() : std::string();
}

// The list must not be empty and CurSkeletonIndex must lie within it; IsSkelda tests for the empty
// list.
Ptr<SkeletonData> ActionLogicGroup::SkeletonDataAsset() { return SkeletonDataAssetRefList[CurSkeletonIndex].Load(); }

bool ActionLogicGroup::IsSkelda() const {
  return !SkeletonDataAssetRefList.empty() && SkeletonDataAssetRefList[CurSkeletonIndex].Guid() != Moxa::Asset::Guid();
}

void ActionLogicGroup::OnLoaded() {
  // Only its own actions, not those a variant takes from another group.
  for (const Ref<GameActionLogic>& action : _actions) MakeMissingParts(*action);
}

}  // namespace zarn
