#pragma once

#include <string>

#include "app/battle/action/game_action_logic.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/ordered_map.h"
#include "framework/asset/asset_reference.h"

namespace zarn {

// All actions of an actor.
class ActionLogicGroup : public DataAsset {
 public:
  List<Moxa::Asset::SkeletonDataAssetRef> SkeletonDataAssetRefList;
  std::string AnimationJson;
  ActionLogicGroupType ALGType = ActionLogicGroupType::NotClassified;
  bool AutoRestoreToDefaultPose = false;
  std::string _varientOf;  // the file name of another group, whose actions this one takes
  std::string _overrideName;
  UNSAVED int32_t CurSkeletonIndex = 0;
  std::string _refAnimationsFromActionLogicGroup;
  std::string VarientSourceNameCached;
  List<Ref<GameActionLogic>> _actions;

  static bool TryGet(const std::string& fileName, Ptr<ActionLogicGroup>& group);

  PROPERTY const List<Ref<GameActionLogic>>& Actions() const;  // at the end of the chain of variants
  void SetActions(const List<Ref<GameActionLogic>>& actions) { _actions = actions; }
  Ptr<GameActionLogic> FindAction(const std::string& name) const;
  Ptr<GameActionLogic> operator[](const std::string& name) const { return FindAction(name); }
  void ClearCache();
  PROPERTY const std::string& ActionLogicGroupName() const;
  PROPERTY bool IsVarient() const { return !_varientOf.empty(); }
  PROPERTY Ptr<ActionLogicGroup> VarientSource() const;
  PROPERTY std::string VarientSourceNameSource() const;
  PROPERTY Ptr<SkeletonData> SkeletonDataAsset();  // the current one, loaded when first asked for
  PROPERTY bool IsSkelda() const;
  HIDDEN void OnLoaded() override;  // parts of items that authors have left out are made

 private:
  mutable OrderedMap<std::string, Ptr<GameActionLogic>> m_cacheAction;  // misses too
};

}  // namespace zarn
