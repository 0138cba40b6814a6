#pragma once

#include <string>

#include "app/battle/map/stage_map_model.h"
#include "engine/core/delegate.h"
#include "fixed/delta_time_and_scale.h"
#include "math/physics/stage_markers.h"

namespace zarn {

class DynamicMapMgr;
class StageSpawnPointsMask;
class TriggerRegion;

// The stages of a battle: one that is entered, and others that are loaded ahead.
class MapMgr : public Object {
 public:
  static constexpr const char* MapResRoot = "GamePlay/Map";
  static constexpr const char* SceneRoot = "GamePlay/Map/Scenes";
  static constexpr const char* SceneLogicRoot = "GamePlay/Map/SceneLogics";

  Ptr<BattleBase> Owner;
  Ptr<GameObject> m_root;
  Ptr<Transform> m_logicTransfrom;
  Ptr<MapVisualRoot> MapRoot;  // of the current stage
  Ref<StageMapModel> m_curStageModel;
  List<Ref<StageMapModel>> CachedStageModels;
  // Of the current stage
  List<Ptr<StageSpawnPointsMask>> SpawnPointsMask;
  List<Ptr<TriggerRegion>> TriggerRegionList;  // these two move with the logic's frames in fights of teams
  List<Ptr<Follow>> FollowList;

  explicit MapMgr(Ptr<BattleBase> owner);

  PROPERTY Ptr<GameObject> RootObj() const { return m_root; }
  PROPERTY Ptr<StageMapModel> CurStageModel() const { return m_curStageModel; }

  virtual void ReleaseModels();
  // `onFinished` is called once the stage before is gone, that is in the next frame; without one, at once.
  virtual void StageEnter(const std::string& level, Delegate<void()> onFinished);
  virtual void Tick(DeltaTimeAndScale) {}
  HIDDEN virtual Ptr<DynamicMapMgr> AsDynamicMapMgr() { return {}; }
  void StageExit() {}
  void CacheStageModel(const std::string& level);
  void ClearCachedModels();
  void DestroyCurModelAsync(Delegate<void()> onFinished);
  void Release();
  void UpdateBattleLevelLogic(DeltaTimeAndScale time);

  Ptr<MapElement> FindMapElementByName(const std::string& name) const;
  StageMapModel::Elements FindMapElementsByName(const std::string& name) const;
  StageMapModel::Elements FindMapElements() const;
  Ptr<MapElement> FindMapElementByUniqueId(int32_t uid) const;
  Ptr<LogicRegion> FindLogicRegionByName(const std::string& name) const;  // none when something else has it first
  List<Ptr<LogicRegion>> FindBoundsRegions() const;
  void ForceModifyCurrentMapData(float camYSolid, float camZ);
  void DebugDump(std::string&) {}

 private:
  Ref<StageMapModel> Load(const std::string& level);
  void Place(GameObject& part);
  Ref<StageMapModel> TakeCached(const std::string& level);
  void BuildCache();
  void AddLevelParts(Ptr<GameObject> part);
};

}  // namespace zarn
