/*
 * Builds the room list of a world from a layout tree of grid cells. The door sides are worked out
 * once from the cells, then whole placements are tried until one holds each room: the first room
 * stands at the origin, and each later one hangs on its parent through a path, gate point on gate
 * point. Success depends on parents coming before their children in the layout. RoomsStList, the
 * use counts, the id counter and the bonus counter are shared by the placing steps and start anew
 * with each attempt. The arena skips paths and overlap tests and puts its rooms on a fixed grid.
 */
#include "app/battle/world/world_mgr_random_room_gen.h"

#include <algorithm>

#include "app/battle/core/battle_base.h"
#include "app/worldgen/worlds/painted_grid.h"
#include "engine/core/format.h"
#include "engine/core/type.h"
#include "explore_dungeon.pb.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Moxa::Debug::LogTool;
using enum WorldGenAxisDirection;
using RoomStatus = WorldMgr::RoomStatus;

// The limits nest: a path or room that uses up its own tries ends the whole attempt, and the next
// attempt starts again from the first room.
constexpr int attempts = 10, pathTries = 10, roomTries = 20;

// From the room's lower left corner to the middle of its gate on this side.
Vector2 GateOffset(const StageInfoModelBrief& brief, WorldGenAxisDirection side) {
  // Without a gate on this side the cell stays (0, 0), so a zero offset is what the check below
  // takes as a missing gate. That is only logged: the caller gets the zero offset and goes on
  // placing with it.
  const auto gate = std::ranges::find(brief.Gates, side, &WorldGenRoomPathGate::ExitDirection);
  Vector2Int cell;
  if (gate != brief.Gates.end()) {
    Vector2Int end;
    gate->GetCellPos(brief.BigCellW, brief.BigCellH, cell, end);
    if (side == Up || side == Right) cell = cell + WorldGenDefine::AxisDir2VectorInt(side);
  }
  const Vector2 offset = Vector2(static_cast<float>(cell.x), static_cast<float>(cell.y)) * WorldGenDefine::WorldCellSize;
  if (offset == Vector2()) LogTool::LogError("Asset", Format("no gate {0} found for model {1}", EnumName(side), brief.Name));
  return offset;
}

// Stages are named by their shape and their doors, like `PoolsLR`.
std::string_view ShapeOf(std::string_view stage) { return stage.substr(0, stage.find_last_not_of("UDLR") + 1); }

Vector2 PositionOf(const ::STExploreDungeon_RoomStatus& room) { return {room.positionx(), room.positiony()}; }

}  // namespace

::EExploreDungeonRoomDetailType WorldMgrRandomRoomGen::roomFuncTypeToDetailType(::EWorldRoomFuncType function) {
  // Functions that aren't listed become Normal rooms. Start keeps a type of its own, although
  // WorldMgrUtils also pairs it with a room to jump to.
  switch (function) {
    case ::EWorldRoomFuncType_LittleBoss: return ::EExploreDungeonRoomDetailType_LittleBossJump;
    case ::EWorldRoomFuncType_BigBoss: return ::EExploreDungeonRoomDetailType_BigBossJump;
    case ::EWorldRoomFuncType_Start: return ::EExploreDungeonRoomDetailType_Start;
    case ::EWorldRoomFuncType_GenericEnd: return ::EExploreDungeonRoomDetailType_EmptyEnd;
    case ::EWorldRoomFuncType_Shop: return ::EExploreDungeonRoomDetailType_ShopJump;
    case ::EWorldRoomFuncType_Rest: return ::EExploreDungeonRoomDetailType_RestJump;
    case ::EWorldRoomFuncType_Gamble: return ::EExploreDungeonRoomDetailType_GambleJump;
    case ::EWorldRoomFuncType_Elite: return ::EExploreDungeonRoomDetailType_EliteJump;
    default: return ::EExploreDungeonRoomDetailType_Normal;
  }
}

// ---- Beginning

bool WorldMgrRandomRoomGen::Load(const std::string& asset, Ptr<Object> retainer) {
  const auto stored = Moxa::Asset::AssetHelper::LoadAsset<WorldGenResult>("GamePlay/Map/Store/" + asset, retainer);
  if (stored) WorldGenRes = stored->Clone();
  else LogTool::LogError("GamePlay", "WorldGenResult not found: " + asset);
  return static_cast<bool>(stored);
}

Ref<WorldMgrRandomRoomGen> WorldMgrRandomRoomGen::CreateWorldFromWorldGenResultAsset(const std::string& asset,
                                                                                     Ref<WorldGenInputParams> inputParams,
                                                                                     Ptr<Object> retainer,
                                                                                     const std::string& pool) {
  FSP_TRACK(569);
  auto generator = MakeRef<WorldMgrRandomRoomGen>();
  generator->Pool = pool;
  // When the asset is missing, the caller still gets a generator, but its WorldGenRes is null and
  // its RoomsStList is empty.
  if (!generator->Load(asset, retainer)) return generator;
  generator->WorldGenRes->InputParams = inputParams;
  generator->CreateWorld();
  return generator;
}

Ref<WorldMgrRandomRoomGen> WorldMgrRandomRoomGen::CreateWorldFromPaintedWorld(const std::string& asset,
                                                                              Ref<WorldGenInputParams> inputParams,
                                                                              Ptr<Object> retainer,
                                                                              const std::string& pool) {
  auto generator = MakeRef<WorldMgrRandomRoomGen>();
  generator->Pool = pool;
  const auto painted = Moxa::Asset::AssetHelper::LoadAsset<WorldGen::PaintedWorld>("GamePlay/Map/Store/" + asset, retainer);
  // The tree grows from the battle's own random draws, so this call takes part in their order:
  // moving it before or after other draws changes the results of both.
  generator->WorldGenRes = painted ? painted->Generate(&WorldMgrUtils::GetRandomVal) : nullptr;
  if (!generator->WorldGenRes) {
    LogTool::LogError("GamePlay", "no world comes of the grids: " + asset);
    return generator;
  }
  generator->WorldGenRes->InputParams = inputParams;
  // Must be set before LayOutRooms, because createChildRoomSaveData reads it while rooms are
  // drawn. Calling LayOutRooms instead of CreateWorld leaves out the boss, jump and finish steps.
  generator->variesShapes = true;
  generator->LayOutRooms();
  return generator;
}

Ref<WorldMgrRandomRoomGen> WorldMgrRandomRoomGen::CreateWorldFromWorldGenResultAsset_AlignedRooms(const std::string& asset,
                                                                                                  int32_t cellCountX,
                                                                                                  int32_t cellCountY,
                                                                                                  Ptr<BattleBase> battle) {
  FSP_TRACK(570, cellCountX, cellCountY);
  auto generator = MakeRef<WorldMgrRandomRoomGen>();
  if (generator->Load(asset, battle)) generator->CreateWorldWithAlignedRooms(cellCountX, cellCountY);
  return generator;
}

// Drops all that a failed attempt has left, including a path whose room found no place. Paths are
// numbered from 1000 up, so the ids of a layout that uses paths have to stay below that, or the
// search for a parent could find a path instead.
void WorldMgrRandomRoomGen::BeginAttempt() {
  m_miscRoomIdGen = 1000;
  m_BonusIndex = 1;
  m_ExistingRoomCount.clear();
  RoomsStList.clear();
  RoomsPosList.clear();
}

void WorldMgrRandomRoomGen::CreateWorld() {
  FSP_TRACK(571);
  LayOutRooms();
  procBossOrJumpRooms();
  addSanbuffToBossRoom();
  addFinishRoom();
}

// The doors and special rooms are settled once, before the loop; the attempts only draw stages and
// positions anew for the same tree. If all ten fail, the rooms of the last attempt stay in
// RoomsStList.
void WorldMgrRandomRoomGen::LayOutRooms() {
  preProcSourceDataConnectivity();
  WorldMgrUtils::DistributeRandomSpecialRooms(*WorldGenRes);
  WorldMgrUtils::FillRemainingGenericEnds(*WorldGenRes);
  bool isWhole = false;
  for (int attempt = 0; attempt < attempts && !isWhole; ++attempt) {
    BeginAttempt();
    isWhole = PlaceRooms();
  }
  if (!isWhole) {
    LogTool::LogError("GamePlay", Format("only {0} of the {1} rooms of a world have found a place", RoomsStList.Count(),
                                         WorldGenRes->Rooms.Count()));
  }
  for (const RoomStatus& room : RoomsStList) room->set_monsterpoolid(Pool);
}

// Derives the doors from the grid: a child one cell away from its parent opens a door on both
// facing sides. It needs each id in ChildrenId to belong to a room of the layout.
void WorldMgrRandomRoomGen::preProcSourceDataConnectivity() {
  struct Door {
    Vector2Int step;
    WorldGenAxisDirection enter;  // of the child
    size_t own, childs;           // in the order up, right, down, left
  };
  // For a child one cell to the right, the step is (1, 0): it is entered from the left, the parent
  // opens slot 1 (right) and the child slot 3 (left). Up is the direction of growing Y.
  const Door doors[] = {{{-1, 0}, Right, 3, 1}, {{1, 0}, Left, 1, 3}, {{0, -1}, Up, 2, 0}, {{0, 1}, Down, 0, 2}};
  for (const auto& room : WorldGenRes->Rooms) {
    for (const int32_t id : room->ChildrenId) {
      const auto child = WorldGenRes->FindRoom(id);
      const auto door = std::ranges::find(doors, Vector2Int(child->X - room->X, child->Y - room->Y), &Door::step);
      // A child that isn't a direct neighbour gets no door from this link, and its EnterDir stays
      // as it was loaded.
      if (door == std::end(doors)) continue;
      child->EnterDir = door->enter;
      child->Connectivity[door->childs] = room->Connectivity[door->own] = 1;
    }
  }
}

// ---- Placing

bool WorldMgrRandomRoomGen::PlaceRooms() {
  // The first room is the root, whatever its ParentId says. The others look up their parent among
  // the rooms already placed, so a child listed before its parent makes the attempt fail, as does
  // the first room without a place.
  const auto& rooms = WorldGenRes->Rooms;
  if (rooms.empty() || !createRoomFromRandGenSrc(*rooms[0])) return false;
  return std::all_of(rooms.begin() + 1, rooms.end(), [this](const auto& room) {
    const auto parent =
        std::ranges::find(RoomsStList, room->ParentId, [](const RoomStatus& status) { return status->roomid(); });
    return parent != RoomsStList.end() && createChildRoom(*room, *parent);
  });
}

// The returned pointer shares its object with the entry in RoomsStList, so what callers set on it
// afterwards changes the stored room.
RoomStatus WorldMgrRandomRoomGen::AddRoom(::EExploreDungeonRoomDetailType type, const std::string& res, int32_t id,
                                          Vector2 position) {
  auto room = std::make_shared<::STExploreDungeon_RoomStatus>();
  room->set_roomdetailtype(type);
  room->set_modelres(res);
  room->set_roomid(id);
  room->set_positionx(position.x);
  room->set_positiony(position.y);
  RoomsStList.push_back(room);
  return room;
}

// Numbers run from 1 in the order of placing, and rooms without a bonus leave no gap. A path takes
// its number before the room it leads to.
void WorldMgrRandomRoomGen::TakeBonus(bool hasBonus, ::STExploreDungeon_RoomStatus& room) {
  if (hasBonus) room.set_bonusindex(m_BonusIndex++);
}

// The stage is drawn as a Start room even if the layout gives the first room another function;
// only the detail type follows the layout. This room isn't added to the use counts.
bool WorldMgrRandomRoomGen::createRoomFromRandGenSrc(const WorldGenResultRoom& source) {
  const std::string res = WorldMgrUtils::GetRandomWorldRoomFromPool(
      WorldGenRes->Theme, WorldMgrUtils::GetRoomConnectivityType(source.Connectivity), ::EWorldRoomFuncType_Start);
  if (!WorldMgrUtils::GetStageInfoModelByRes(res)) {
    LogTool::LogError("GamePlay", "stageBrief not found: " + res);
    return false;
  }
  AddRoom(roomFuncTypeToDetailType(source.FuncType), res, source.Id, {});
  return true;
}

// Chains parent, path and room by their gates. If the child lies to the right, EnterDir is Left:
// the path's left gate goes onto the parent's right gate, and the room's left gate onto the path's
// right gate. The parent pointer is a copy, so it stays valid while AddRoom appends to
// RoomsStList; a reference into the list could dangle.
bool WorldMgrRandomRoomGen::createChildRoom(const WorldGenResultRoom& source, RoomStatus parent) {
  // Found for sure: a room enters the list only after its stage was looked up with success.
  const Ref<StageInfoModelBrief> parentBrief = WorldMgrUtils::GetStageInfoModelByRes(parent->modelres());
  const Vector2 parentGate =
      PositionOf(*parent) + GateOffset(*parentBrief, WorldGenDefine::AxisDirNegative(source.EnterDir));
  const RoomStatus path = createPath(source, parentGate);
  if (!path) return false;
  path->set_parentroomid(parent->roomid());
  parent->add_childroomids(path->roomid());

  const Ref<StageInfoModelBrief> pathBrief = WorldMgrUtils::GetStageInfoModelByRes(path->modelres());
  const Vector2 pathGate = PositionOf(*path) + GateOffset(*pathBrief, WorldGenDefine::AxisDirNegative(source.EnterDir));
  // Gets the stage of the parent room, not of the path, since shapes are compared from room to
  // room.
  const RoomStatus room = createChildRoomSaveData(source, parent->modelres(), pathGate);
  if (!room) return false;
  ++m_ExistingRoomCount[room->modelres()];
  // In the saved rooms the path stands between the two, so the parent of this room is the path and
  // not the layout's ParentId.
  room->set_parentroomid(path->roomid());
  path->add_childroomids(room->roomid());
  return true;
}

// Puts the path's entry gate on the parent's gate. A stage without a brief costs one try and a
// blocked position two, so if each position is blocked, only attempts 0, 2, 4, 6 and 8 run.
RoomStatus WorldMgrRandomRoomGen::createPath(const WorldGenResultRoom& source, Vector2 parentGate) {
  for (int attempt = 0; attempt < pathTries; ++attempt) {  // one without room counts twice
    const std::string res = WorldMgrUtils::PathConnectivityIndexToName(
        WorldGenRes->Theme, WorldMgrUtils::GetConnectionByPathDir(source.EnterDir));
    const Ref<StageInfoModelBrief> brief = WorldMgrUtils::GetStageInfoModelByRes(res);
    if (!brief) continue;
    const Vector2 position = parentGate - GateOffset(*brief, source.EnterDir);
    if (!isRoomPosValid(*brief, position)) {
      ++attempt;
      continue;
    }
    const RoomStatus path = AddRoom(::EExploreDungeonRoomDetailType_Path, res, m_miscRoomIdGen++, position);
    path->set_transferpointenable(source.PathFunc == WorldGenResultRoom::PathFuncType::Transfer);
    TakeBonus(source.PathHasBonus, *path);
    return path;
  }
  return {};
}

RoomStatus WorldMgrRandomRoomGen::createChildRoomSaveData(const WorldGenResultRoom& source, const std::string& parentRes,
                                                          Vector2 pathGate) {
  for (int attempt = 0; attempt < roomTries; ++attempt) {
    const std::string res = WorldMgrUtils::GetRandomWorldRoomFromPool(
        WorldGenRes->Theme, WorldMgrUtils::GetRoomConnectivityType(source.Connectivity), source.FuncType,
        m_ExistingRoomCount);
    const Ref<StageInfoModelBrief> brief = WorldMgrUtils::GetStageInfoModelByRes(res);
    // The shape is the name without its trailing door letters: `PoolsLR` and `PoolsUD` are both
    // `Pools`, so with variesShapes neither may follow the other. A rejected draw uses up a try.
    if (!brief || (variesShapes && ShapeOf(res) == ShapeOf(parentRes))) continue;
    const Vector2 position = pathGate - GateOffset(*brief, source.EnterDir);
    if (!isRoomPosValid(*brief, position)) continue;
    const RoomStatus room = AddRoom(roomFuncTypeToDetailType(source.FuncType), res, source.Id, position);
    // Taken only once the room has its place, so rejected draws don't use up bonus numbers.
    TakeBonus(source.RoomHasBonus, *room);
    return room;
  }
  return {};
}

// Rooms may touch.
bool WorldMgrRandomRoomGen::isRoomPosValid(const StageInfoModelBrief& brief, Vector2 position) const {
  // Only the new room shrinks, by half a wall cell on each side: with cells of size 1, a room of
  // 10 x 8 is tested as 9 x 7. Without this, a room could collide with the path whose gate it has
  // to meet, as that path is already in the list.
  const float margin = brief.WallCellSize * 0.5f;
  const Rect place(position + Vector2(margin, margin), brief.WallSize() - Vector2(2 * margin, 2 * margin));
  return std::ranges::none_of(
      RoomsStList, [&](const RoomStatus& room) { return place.Overlaps(WorldMgrUtils::RoomStatusGlobalRect(*room)); });
}

// ---- The arena

void WorldMgrRandomRoomGen::CreateWorldWithAlignedRooms(int32_t cellCountX, int32_t cellCountY) {
  // Positions aren't tested here, so an attempt fails only when a stage has no brief; another
  // attempt helps only where the stage is drawn. The monster pool is fixed and Pool is ignored.
  FSP_TRACK(572, cellCountX, cellCountY);
  preProcSourceDataConnectivity();
  bool isWhole = false;
  for (int attempt = 0; attempt < attempts && !isWhole; ++attempt) {
    BeginAttempt();
    isWhole = PlaceAlignedRooms(cellCountX, cellCountY);
  }
  if (!isWhole) LogTool::LogError("GamePlay", "a room of the arena has no stage");
  for (const RoomStatus& room : RoomsStList) room->set_monsterpoolid("1001");
}

bool WorldMgrRandomRoomGen::PlaceAlignedRooms(int32_t cellCountX, int32_t cellCountY) {
  for (const auto& source : WorldGenRes->Rooms) {
    // Ids from 1000 up name their stage directly: 1003 gives `Stage05/Pvp2Map1003`. Only lower ids
    // are drawn from the pool.
    const std::string res = source->Id >= 1000
                                ? "Stage05/Pvp2Map" + std::to_string(source->Id)
                                : WorldMgrUtils::GetRandomWorldRoomFromPool(
                                      WorldGenRes->Theme, WorldMgrUtils::GetRoomConnectivityType(source->Connectivity),
                                      source->FuncType, m_ExistingRoomCount);
    if (!WorldMgrUtils::GetStageInfoModelByRes(res)) return false;
    // Rooms stand two cell counts apart: with cellCountX = 10, a room at X = 3 lands at x = 60.
    const int32_t x = cellCountX * source->X * 2, y = cellCountY * source->Y * 2;
    const RoomStatus room =
        AddRoom(roomFuncTypeToDetailType(source->FuncType), res, source->Id, {static_cast<float>(x), static_cast<float>(y)});
    // Counts from 1 along rows of five: X = 2, Y = 1 gives 2 + 5 + 1 = 8. Indices are unique only
    // while X stays between 0 and 4.
    room->set_roomindex(source->X + 5 * source->Y + 1);
    // Added in step with RoomsStList, so the same index means the same room in both lists.
    RoomsPosList.push_back({Fp(x), Fp(y)});
    ++m_ExistingRoomCount[res];
  }
  return true;
}

}  // namespace zarn
