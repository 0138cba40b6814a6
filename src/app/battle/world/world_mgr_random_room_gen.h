#pragma once

#include "app/battle/world/world_mgr_utils.h"

namespace zarn {

// Turns a generated layout into the rooms of a world: draws their stages, places them so that their gates meet, with a
// way between each room and its parent, and adds what one jumps to. All draws are the battle's.
class WorldMgrRandomRoomGen : public Object {
 public:
  using RoomStatus = WorldMgr::RoomStatus;

  std::string Pool = "1";         // of monsters
  Ref<WorldGenResult> WorldGenRes;  // a copy: the steps change its rooms
  List<RoomStatus> RoomsStList;   // the result
  List<Fp2> RoomsPosList;         // only of aligned rooms
  WorldMgrUtils::RoomUses m_ExistingRoomCount;
  int32_t m_miscRoomIdGen = 1000;  // of rooms that aren't in the layout
  int32_t m_BonusIndex = 1;
  HIDDEN bool variesShapes = false;  // no room has the shape of the one that leads to it

  static Ref<WorldMgrRandomRoomGen> CreateWorldFromWorldGenResultAsset(const std::string& asset,
                                                                       Ref<WorldGenInputParams> inputParams,
                                                                       Ptr<Object> retainer, const std::string& pool);
  // Another one for each seed: its tree grows here, on painted grids. Nobody jumps, rooms are themselves what they are for.
  static Ref<WorldMgrRandomRoomGen> CreateWorldFromPaintedWorld(const std::string& asset,
                                                                Ref<WorldGenInputParams> inputParams, Ptr<Object> retainer,
                                                                const std::string& pool);
  // On a fixed grid, for the arena.
  static Ref<WorldMgrRandomRoomGen> CreateWorldFromWorldGenResultAsset_AlignedRooms(const std::string& asset,
                                                                                    int32_t cellCountX, int32_t cellCountY,
                                                                                    Ptr<BattleBase> battle);

  void CreateWorld();
  HIDDEN void LayOutRooms();  // those of the tree and the ways between them
  void CreateWorldWithAlignedRooms(int32_t cellCountX, int32_t cellCountY);
  void preProcSourceDataConnectivity();  // doors, and the sides on which rooms are entered
  static ::EExploreDungeonRoomDetailType roomFuncTypeToDetailType(::EWorldRoomFuncType function);

 private:
  struct Place;  // a stage at its position

  bool Load(const std::string& asset, Ptr<Object> retainer);
  void BeginAttempt();
  bool PlaceRooms();
  bool PlaceAlignedRooms(int32_t cellCountX, int32_t cellCountY);
  bool createRoomFromRandGenSrc(const WorldGenResultRoom& source);
  bool createChildRoom(const WorldGenResultRoom& source, RoomStatus parent);
  RoomStatus createPath(const WorldGenResultRoom& source, Vector2 parentGate);
  RoomStatus createChildRoomSaveData(const WorldGenResultRoom& source, const std::string& parentRes, Vector2 pathGate);
  bool isRoomPosValid(const StageInfoModelBrief& brief, Vector2 position) const;
  RoomStatus AddRoom(::EExploreDungeonRoomDetailType type, const std::string& res, int32_t id, Vector2 position);
  void TakeBonus(bool hasBonus, ::STExploreDungeon_RoomStatus& room);

  void procBossOrJumpRooms();
  void procBossOrJumpRooms_OneType(::EExploreDungeonRoomDetailType jump, ::EExploreDungeonRoomDetailType spawn);
  RoomStatus addOneJumpDestRoom(::STExploreDungeon_RoomStatus& from, ::EExploreDungeonRoomDetailType type,
                                const std::string& res, float x);
  void addSanbuffToBossRoom();
  void addFinishRoom();
  float RightEdge() const;
};

}  // namespace zarn
