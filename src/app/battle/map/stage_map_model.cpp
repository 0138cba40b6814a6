/*
 * Switches and destroys the two halves of a loaded stage, and answers searches for its elements
 * from a cached list. Each search first calls RefreshMapElementCache, which without force rebuilds
 * the list only if it is empty or an entry is null. Elements of Model come before those of Logic,
 * and a search for a single one returns the first match.
 */
#include "app/battle/map/stage_map_model.h"

#include "app/battle/map/regions.h"
#include "math/physics/b2_collider2d.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

using CorvexPhysics::Hybrid::B2Collider2D;

void StageMapModel::SetActive(bool active) {
  if (Model) Model->SetActive(active);
  if (Logic) Logic->SetActive(active);
}

void StageMapModel::Destroy() {
  FSP_TRACK(369);
  Name.clear();
  for (const Ptr<GameObject>& part : {Model, Logic}) B2Collider2D::DestroyWithBoxes(part);
  Model = Logic = nullptr;
}

// An empty list doesn't count as whole, so a stage without suitable elements is gone through again
// at each search.
bool StageMapModel::IsIndexWhole() const {
  for (const Ptr<MapElement>& element : MapElementListCached) {
    if (!element) return false;
  }
  return !MapElementListCached.empty();
}

void StageMapModel::AddElements(Ptr<GameObject> root) {
  if (!root) return;
  for (const Ptr<MapElement>& element : root->GetComponentsInChildren<MapElement>(true)) {
    // Elements of other types never enter the list, so no search here can find them.
    if (MapDefine::IsLogicalElementType(element->Type())) MapElementListCached.push_back(element);
  }
}

void StageMapModel::RefreshMapElementCache(bool forceReload) {
  FSP_TRACK(370, forceReload);
  // An element added to the stage later doesn't make the list incomplete in this sense: it is
  // found only after a forced reload or another rebuild.
  if (!forceReload && IsIndexWhole()) return;
  MapElementListCached.clear();
  AddElements(Model);
  AddElements(Logic);
  const Ptr<Transform> regions = Logic ? Logic->transform().Find("StartSpawnRegions") : nullptr;
  // Set on each rebuild, also to null, so that it can't keep pointing to the regions of a former
  // Logic.
  StartSpawnRegionParent = regions ? Ptr<GameObject>(&regions->gameObject()) : nullptr;
}

Ptr<MapElement> StageMapModel::FindMapElementByName(const std::string& name) {
  FSP_TRACK(371);
  RefreshMapElementCache(false);
  for (const Ptr<MapElement>& element : MapElementListCached) {
    if (element->GameObjectName() == name) return element;
  }
  return {};
}

// One list for the whole model is filled again each time, so a loop over the result must not call
// this method, even with another name.
const StageMapModel::Elements& StageMapModel::FindMapElementsByName(const std::string& name) {
  FSP_TRACK(372);
  RefreshMapElementCache(false);
  s_returnListCache.clear();
  for (const Ptr<MapElement>& element : MapElementListCached) {
    if (element->GameObjectName() == name) s_returnListCache.push_back(element);
  }
  return s_returnListCache;
}

// Returns a copy, which stays as it is when a later search rebuilds the cache.
StageMapModel::Elements StageMapModel::FindMapElements() {
  FSP_TRACK(373);
  RefreshMapElementCache(false);
  return MapElementListCached;
}

Ptr<MapElement> StageMapModel::FindMapElementByUniqueId(int32_t uid) {
  FSP_TRACK(374, uid);
  RefreshMapElementCache(false);
  for (const Ptr<MapElement>& element : MapElementListCached) {
    if (element->MapElementUid == uid) return element;
  }
  return {};
}

Ptr<LogicRegion> StageMapModel::FindLogicRegionByName(const std::string& name) {
  FSP_TRACK(375);
  RefreshMapElementCache(false);
  for (const Ptr<MapElement>& element : MapElementListCached) {
    // Passes over an element of another type with the same name, which FindMapElementByName would
    // return.
    const Ptr<LogicRegion> region = Cast<LogicRegion>(element);
    if (region && region->GameObjectName() == name) return region;
  }
  return {};
}

}  // namespace zarn
