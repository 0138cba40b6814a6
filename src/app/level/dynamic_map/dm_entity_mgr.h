#pragma once

#include <map>

#include "app/level/dynamic_map/dm_entity.h"
#include "app/level/dynamic_map/dm_indexers.h"

namespace zarn {

class DynamicMapMgr;

// Shows the elements of a map that are near, a few in each frame. Those that are no longer near wait to be used again.
class DMEntityMgr : public Object {
 public:
  static constexpr int32_t LOAD_COUNT_PER_FRAME = 2;
  static inline Vector3 s_CachedCameraRightTopRayNormalized;  // how much more is seen one unit further away

  void Init(Ptr<DynamicMapMgr> owner, const List<Ref<DMEntity>>& entities);
  void UpdateViewPort(Rect view);
  void UpdateDynamicLoad();
  void CheckByCurPlayerPos(Vector2 position);  // shows everything at once when the player stands where something is missing
  void ForceLoadAll();
  void Release();

  PROPERTY int32_t LoadQueueCount() const { return m_loadQueueCount; }
  HIDDEN const List<Ref<DMEntity>>& Entities() const { return m_EntityList; }  // those that are near, shown or not yet

 private:
  void FindRoots(GameObject& stage);
  void LoadPrefabs(GameObject& stage);
  void createSceneEntity(DMEntity& entity);
  void recycleInstantiatedObjFromEntity(DMEntity& entity);

  Ptr<DynamicMapMgr> m_owner;
  std::map<int32_t, Ptr<GameObject>> m_mapIdToPrefab;
  std::map<int32_t, List<Ptr<GameObject>>> m_dmElementPool;
  Ptr<Transform> m_dmRoot, m_recycleRoot;
  DMBinSpaceIndexer m_blockedIndexer;
  List<Ref<DMEntity>> m_EntityList;
  int32_t m_NextLoadIndex = 0, m_loadQueueCount = 0;
};

}  // namespace zarn
