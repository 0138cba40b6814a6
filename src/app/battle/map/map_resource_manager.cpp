/*
 * Makes the two objects of a stage, as copies of what the retainer holds for the level, or else by
 * loading the prefab of that name from each of two folders.
 */
#include "app/battle/map/map_resource_manager.h"

#include "app/battle/actor/resource_retainer.h"
#include "app/battle/map/map_mgr.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

std::pair<Ptr<GameObject>, Ptr<GameObject>> MapResourceManager::InstanciateLevel(const std::string& level) {
  // A level that is held settles it: the folders are not tried.
  if (const auto* held = Retainer ? Retainer->StageDict.Find(level) : nullptr) {
    return {GameObject::Instantiate(held->first), GameObject::Instantiate(held->second)};
  }
  const auto load = [&](const char* folder) {
    return Moxa::Asset::AssetHelper::InstantiatePrefab(std::string(folder) + "/" + level);
  };
  const Ptr<GameObject> model = load(MapMgr::SceneRoot);
  return {model, load(MapMgr::SceneLogicRoot)};
}

}  // namespace zarn
