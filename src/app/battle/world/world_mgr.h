#pragma once

#include <memory>
#include <string>

#include "app/battle/fwd.h"
#include "app/battle/world/world_mgr_fog_of_war.h"
#include "app/battle/world/world_mgr_score_logic.h"
#include "engine/core/delegate.h"
#include "engine/core/list.h"
#include "engine/scene/game_object.h"
#include "fixed/delta_time_and_scale.h"
#include "framework/core/delegated_behaviour.h"

class STExploreDungeon_RoomStatus;

namespace zarn {

class WorldRoomModelLogic;

// The map of a world in the interface. The room `level` has it.
class WorldMinimapBase : public Moxa::Core::DelegatedBehaviour {
 public:
  virtual void CreateMinimap(const List<Ptr<WorldRoomModelLogic>>& rooms, Vector2 roomExtent, Ref<Texture2D> fog) = 0;
  virtual void OpenMiniMap(bool withTransferSelection) = 0;
  virtual void UpdatePosInMinimap() = 0;
};

// The rooms of a battle that has a world instead of stages. They all stand in one large space; those around the player
// are awake.
class WorldMgr : public Object {
 public:
  using RoomStatus = std::shared_ptr<::STExploreDungeon_RoomStatus>;  // a room as it is saved
  using Rooms = List<Ptr<WorldRoomModelLogic>>;

  static constexpr const char* MapResRoot = "GamePlay/Map";
  static constexpr const char* SceneRoot = "GamePlay/Map/Scenes";
  static constexpr const char* SceneLogicRoot = "GamePlay/Map/SceneLogics";
  static inline const Vector2 ScreenViewportSizeDefault{20, 14};
  static constexpr float WorldPos2FogPixel = 0.5f;

  Ptr<BattleBase> Owner;
  Ptr<GameObject> MapRoot;  // for scripts
  Ptr<GameObject> m_root;
  Rooms m_stages;
  Ptr<zarn::MapCameraValueOverride> MapCameraValueOverride;  // for scripts
  Ref<WorldMgrScoreLogic> ScoreLogic = MakeRef<WorldMgrScoreLogic>();
  Ref<WorldMgrFogOfWar> FogOfWar;
  Fp WallCellSize = 1;                      // online
  Fp2 ScreenViewportSizeFp{44, 22};         // online
  Vector2 ScreenViewportSize = ScreenViewportSizeDefault;
  std::string Pool = "1";                   // of monsters; for scripts
  Ptr<Transform> m_logicTransfrom;          // what all rooms stand below
  Fp m_refreshRoomStatusEllaps = 999;       // the first frame refreshes them
  List<RoomStatus> m_GenerateRoomDataList;  // shared with the rooms
  List<Fp2> m_GeneratePosList;              // of aligned rooms
  Delegate<void(Ptr<WorldRoomModelLogic>)> JsRoomContentInit;
  Vector2 m_lastUpdatePlayerPos{9999, 9999};
  Ptr<Transform> MinimapWidget;
  Ptr<WorldMinimapBase> MiniMap;
  Ptr<WorldRoomModelLogic> CurrentRoom;     // the player's
  Ptr<GameObject> OutroomFills;

  explicit WorldMgr(Ptr<BattleBase> owner);
  void Release();

  PROPERTY Ptr<GameObject> RootObj() const { return m_root; }
  PROPERTY const Rooms& Stages() const { return m_stages; }

  // ---- Building
  void InstantiateRoomModelsFromRoomStSave(List<RoomStatus> rooms, List<Fp2> positions = {});
  Ptr<WorldRoomModelLogic> BuildFinishSingleRoom(const std::string& res, Vector2 position);
  void RemoveAllRooms(bool removeRooms, bool removeFill);
  void CreateMiniMapAndFog(const std::string& widget = "MinimapWidget");  // the name of the map in the fight's window
  void OpenMiniMap();
  void ForceSetCameraMapParam(Ptr<GameObject> object);
  List<int32_t> InitPVPWorldRoom();  // the monsters of the arena

  // ---- In each frame
  void DoUpdate(DeltaTimeAndScale time);
  void UpdateBattleLevelLogic(DeltaTimeAndScale time);
  void ForceRefreshRoomStatus();

  // ---- Finding rooms
  Ptr<WorldRoomModelLogic> FindRoomByPos(Fp2 position) const;
  Ptr<WorldRoomModelLogic> FindCurrentPlayerRoom();
  Ptr<WorldRoomModelLogic> FindClosestRoomByPos(Fp2 position) const;
  RoomStatus GetRoomSaveDataById(int32_t id) const;
  Ptr<WorldRoomModelLogic> GetRoomModelById(int32_t id) const;
  Ptr<WorldRoomModelLogic> GetRoomModelByIndex(int32_t index) const;
  Rooms GetRoomModelsByType(int32_t type) const;
  HIDDEN Ptr<StageMapModel> CurRoomModel() const;                 // null without a current room
  HIDDEN Ptr<StageMapModel> RoomModelAt(int32_t roomIndex) const;  // null when it isn't there

  void NotifyPlayerDie(Ptr<PlayerObj> dead, Ptr<PlayerObj> killer);
  bool NotifyPlayerInteract(Ptr<InteractableObj> used);  // always false
  void OnRoomContentInitializing(Ptr<WorldRoomModelLogic> room);

 private:
  void instantiateRoomModels();
  Ptr<WorldRoomModelLogic> newRoomLogicGameObjectAndComponent(RoomStatus room, Fp2 position);
  void instantiateOutRoomFill();
  void refreshRoomStatus();
  void UpdateFogAndMinimap(Ptr<PlayerObj> player);
  void SetUpArenaTriggers(WorldRoomModelLogic& room);
  void SetUpArenaElements(WorldRoomModelLogic& room);
};

}  // namespace zarn
