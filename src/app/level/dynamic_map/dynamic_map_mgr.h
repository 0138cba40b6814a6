#pragma once

#include <string>

#include "app/battle/map/map_mgr.h"
#include "app/level/dynamic_map/dm_entity_mgr.h"
#include "app/level/dynamic_map/dm_monsters.h"
#include "app/level/dynamic_map/dm_scenarior_section.h"

namespace zarn {

// On the stage: the templates of its elements, below `DMDefine::ElementPath`.
struct EntityPathData {
  int32_t Id = 0;
  std::string PrefabPath;
};
class DMEntityPath : public Component {
 public:
  List<EntityPathData> PathList;
};

// Holds the elements that are shown.
class DynamicElementRoot : public Component {
 public:
  int32_t BinspaceViewLayer = 0;
};

// Marks a place for scripts while a map is drawn.
class DMKeyPoint : public Component {
 public:
  DMKeyPointData Data;
};

// A stage that is too large to be there at once. Beside its model it has two lists, DMStorage: of the elements that are
// brought as the camera comes near, and, under its name with "Logic" behind, of monsters and places for scripts.
class DynamicMapMgr : public MapMgr {
 public:
  Ref<DMEntityMgr> EntityMgr = MakeRef<DMEntityMgr>();
  Ref<DMMonsterDataMgr> MonsterDataMgr = MakeRef<DMMonsterDataMgr>();
  Ref<DMMonsterController> MonsterCtrl = MakeRef<DMMonsterController>();
  Ref<DMScenariorSectionMgr> ScenariorSectionMgr = MakeRef<DMScenariorSectionMgr>();
  Delegate<void(Ptr<DMMonsterData>)> OnDynamicMonsterEnterView;

  explicit DynamicMapMgr(Ptr<BattleBase> owner);
  void ReleaseModels() override;
  void StageEnter(const std::string& level, Delegate<void()> onFinished) override;
  void Tick(DeltaTimeAndScale time) override;
  HIDDEN Ptr<DynamicMapMgr> AsDynamicMapMgr() override { return this; }

  void OnMonsterEnterView(Ptr<DMMonsterData> monster);
  void ForceLoadAll() { EntityMgr->ForceLoadAll(); }
  List<Ref<DMMonsterData>> GetAllDynamicMonsterData() const;
  List<DMKeyPointData> GetAllKeyPointData() const;
  DMKeyPointData GetKeyPointData(const std::string& key) const;  // empty when there is none

 private:
  void InitDMData(const std::string& name);
  bool UpdateView(Vector2 player);

  Ptr<DMStorage> m_mapData, m_mapDataLogic;
  Rect m_lastViewport;
  Fp m_tempSecondUpdateEllaps;
};

}  // namespace zarn
