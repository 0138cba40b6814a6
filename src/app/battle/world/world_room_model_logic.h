#pragma once

#include "app/battle/map/stage_map_model.h"
#include "app/battle/spawn/spawn_attempt.h"
#include "app/battle/world/world_mgr.h"
#include "app/vfx/playing_effect.h"
#include "app/worldgen/stage/stage_info_store.h"

namespace zarn {

class MonsterInExploreConfigFixedPointWrap;

enum class WorldRoomLogicStatus : int32_t { Sleep = 1, Visible = 2, Active = 3 };

// A room of a world. It is shown when the player comes near, and gets its monsters and its script when the player is
// about to enter. Far from the player it sleeps, and its living monsters are gone.
class WorldRoomModelLogic : public Component {
 public:
  UNSAVED Ptr<WorldMgr> Owner;
  UNSAVED Ref<StageInfoModelBrief> ModelBrief;
  UNSAVED WorldMgr::RoomStatus SaveData;  // shared with the saved run
  UNSAVED Ref<StageMapModel> Model;       // null when its stage can't be loaded
  UNSAVED WorldRoomLogicStatus Status = WorldRoomLogicStatus::Sleep;
  UNSAVED Fp2 RootPos;                    // online
  HIDDEN PlayingEffect PoisonEffect;
  UNSAVED List<SpawnMonsterAttemptItem> m_QueuedSpawnList;  // the last ones that were drawn
  UNSAVED List<Ptr<WorldRoomModelLogic>> Childs;            // for scripts, like the parent
  UNSAVED Ptr<WorldRoomModelLogic> Parent;
  UNSAVED Ptr<PlayerObj> bossPlayerObj;                     // of the arena
  UNSAVED Ptr<BLLContainer> m_BllContainer;
  UNSAVED int32_t PoisonState = 0;                          // 2: poisoned
  UNSAVED Ptr<GameObject> m_StartSpawnRegionParents;

  PROPERTY Ptr<BLLContainer> BllContainer() const { return m_BllContainer; }
  PROPERTY int32_t RoomId() const;
  PROPERTY int32_t RoomIndex() const;
  PROPERTY int32_t RoomDetailType() const;
  PROPERTY Rect GlobalRect() const;
  PROPERTY RectFp GlobalRectFp() const;

  void DoAwake(Ptr<WorldMgr> owner, WorldMgr::RoomStatus room, Fp2 rootPos);
  void TryInstantiateModels(const std::string& res);
  void RestartBLL();
  void RefreshStatus(Ptr<PlayerObj> player);
  HIDDEN void RefreshStatus(const List<Ptr<PlayerObj>>& players);  // awake as long as one of them is near
  void RefreshStatusPvp(Ptr<PlayerObj> player);
  void SetActive(bool active) {
    if (Model) Model->SetActive(active);
  }
  void HideModels() { SetActive(false); }
  HIDDEN void PlaceInPhysics();  // of online battles, which know it from then on
  void OnUpdateActive(DeltaTimeAndScale) {}

  void SpawnRandomMonsters();
  void CreateRandomMonster();
  void killMonstersAndRecycleScore();
  void RefreshRemainScoreInCurBattle();  // what its living monsters are worth; all of it while nobody was killed

  void CreatePoison() { PoisonState = 2; }
  void SetPoisonEffect(bool isShown);
  List<int32_t> CreatePvpMonster();

  bool CheckPlayerIn(Fp2 position) const;  // its edges belong to it
  Fp GetPointDistance(Fp2 position) const;

 private:
  void changeStatus_Visible();
  void changeStatus_Active();
  void changeStatus_Sleep();
  void createStartMonster();
  void LoadModel(const std::string& res);
  Ptr<PlayerObj> SpawnArenaMonster(const MonsterInExploreConfigFixedPointWrap& row, Fp2 position) const;
  Fp2 SizeFp() const;

  int32_t spawnedScore = 0;  // what those are worth who came last
};

}  // namespace zarn
