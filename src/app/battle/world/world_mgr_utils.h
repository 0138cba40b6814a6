#pragma once

#include <string>
#include <utility>

#include "app/battle/world/world_mgr.h"
#include "app/worldgen/stage/stage_info_store.h"
#include "app/worldgen/worlds/a_star_mgr.h"
#include "app/worldgen/worlds/world_gen_result.h"
#include "engine/core/ordered_map.h"

class STExploreDungeon;
enum EExploreDungeonRoomDetailType : int;
enum EWorldRoomType : int;

namespace zarn {

// What worlds and scripts ask of rooms.
struct WorldMgrUtils {
  using RoomUses = OrderedMap<std::string, int32_t>;  // how often a stage stands in a world
  using LayoutRooms = List<Ref<WorldGenResultRoom>>;

  // From which kind of room one jumps into which.
  static const List<std::pair<::EExploreDungeonRoomDetailType, ::EExploreDungeonRoomDetailType>> s_JumpRoom2SpawnRoomTypes;
  static inline const OrderedMap<WorldGen::Dir, WorldGenAxisDirection> DirToAxisDirection{
      {WorldGen::Dir::Right, WorldGenAxisDirection::Right},
      {WorldGen::Dir::Up, WorldGenAxisDirection::Up},
      {WorldGen::Dir::Down, WorldGenAxisDirection::Down},
      {WorldGen::Dir::Left, WorldGenAxisDirection::Left}};
  static inline Ptr<StageInfoStore> m_stageInfos;

  PROPERTY static Ptr<StageInfoStore> StageInfos();
  static Ref<StageInfoModelBrief> GetStageInfoModelByRes(const std::string& res);
  static bool IsOutboundsRoomType(::EExploreDungeonRoomDetailType type);     // outside of what one explores
  static bool IsJumpOutRoomDetailType(::EExploreDungeonRoomDetailType type);
  static int32_t GetRandomVal(int32_t min, int32_t max);  // of the battle, below `max`
  EXTENSION static Rect RoomStatusGlobalRect(const ::STExploreDungeon_RoomStatus& room);
  static Rect MergeRect(Rect a, Rect b);  // the smallest one around both
  static Vector2 GetPointRoomDistance(Vector2 point, Rect room);  // (0, 0) inside

  static std::shared_ptr<::STExploreDungeon> GetCurrentExploreDungeonRoomStatus(WorldMgr& world);
  static std::shared_ptr<::STExploreDungeon> ParseSTExploreDungeon(const Bytes& data);
  static Bytes SerializeSTExploreDungeon(std::shared_ptr<::STExploreDungeon> run);

  static void PlayerSelfTeleport(Vector2 position);
  static void ResetWorldMoveBounds();

  // ---- For laying out worlds
  static void DistributeRandomSpecialRooms(WorldGenResult& world);
  static void FillRemainingGenericEnds(WorldGenResult& world);
  // Rather one that isn't used yet. Empty when there is none.
  static std::string GetRandomWorldRoomFromPool(const std::string& theme, ::EWorldRoomType doors,
                                                ::EWorldRoomFuncType function, const RoomUses& uses = {});
  static std::string PathConnectivityIndexToName(const std::string& theme, ::EWorldRoomType doors);
  static ::EWorldRoomType GetRoomConnectivityType(const std::array<int32_t, 4>& connectivity);
  static ::EWorldRoomType GetConnectionByPathDir(WorldGenAxisDirection direction);
};

}  // namespace zarn
