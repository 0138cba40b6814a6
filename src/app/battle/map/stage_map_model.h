#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "app/battle/map/map_element.h"
#include "engine/core/list.h"
#include "engine/scene/game_object.h"

namespace zarn {

class LogicRegion;

// A loaded stage: what is seen of it, and its logic. It finds its elements by their names.
class StageMapModel : public Object {
 public:
  using Elements = List<Ptr<MapElement>>;

  Ptr<GameObject> Logic, Model;
  std::string Name, Style;
  Elements MapElementListCached;
  Ptr<GameObject> StartSpawnRegionParent;

  explicit StageMapModel(const std::string& name) : Name(name) {}

  PROPERTY bool Active() const { return Model && Model->activeInHierarchy(); }
  void SetActive(bool active);
  void Destroy();

  void RefreshMapElementCache(bool forceReload);
  Ptr<MapElement> FindMapElementByName(const std::string& name);
  const Elements& FindMapElementsByName(const std::string& name);  // valid until the next call
  Elements FindMapElements();
  Ptr<MapElement> FindMapElementByUniqueId(int32_t uid);
  Ptr<LogicRegion> FindLogicRegionByName(const std::string& name);

 private:
  bool IsIndexWhole() const;
  void AddElements(Ptr<GameObject> root);

  Elements s_returnListCache;
};

}  // namespace zarn
