/*
 * Decides what the rooms of a laid out world are for, and draws the names of stages and ways that
 * fit them. The free dead ends are gathered once; special rooms take theirs at random, and bonuses
 * get what is left. Transfers are set between these two steps, because a way that became a
 * transfer can't carry a bonus. The name lookups filter config rows by theme and doors and pick
 * one of the matches at random.
 */
#include <algorithm>

#include "app/battle/world/world_mgr_utils.h"
#include "config/messages.h"
#include "config/xlsx/world_path_random_pool.h"
#include "config/xlsx/world_room_random_pool.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "math/trace/fsp_debuger.h"
#include "typedef.pb.h"

namespace zarn {
namespace {

using LayoutRoom = Ref<WorldGenResultRoom>;
using LayoutRooms = WorldMgrUtils::LayoutRooms;

int32_t CountOf(const LayoutRooms& rooms, ::EWorldRoomFuncType function) {
  return static_cast<int32_t>(std::ranges::count(rooms, function, [](const LayoutRoom& room) { return room->FuncType; }));
}

// False as well for a room whose parent can't be found, such as a root.
bool IsBelowStart(const WorldGenResult& world, const WorldGenResultRoom& room) {
  const LayoutRoom parent = world.FindRoom(room.ParentId);
  return parent && parent->FuncType == ::EWorldRoomFuncType_Start;
}

// Whether a bonus on the way to it would stand near something special.
bool IsNearSpecial(const WorldGenResult& world, const LayoutRoom& room) {
  return std::ranges::any_of(world.GetNeighborRooms(room, 1), [](const LayoutRoom& near) {
    // A range test, so it depends on the order of the enum: whatever lies between LittleBoss and
    // Shop counts as special.
    const bool isSpecial = near->FuncType >= ::EWorldRoomFuncType_LittleBoss && near->FuncType <= ::EWorldRoomFuncType_Shop;
    return isSpecial || near->RoomHasBonus || near->PathHasBonus;
  });
}

// The list must not be empty. The room itself is shared with the world, so changing it after it
// left the list still changes the world.
LayoutRoom TakeRandom(LayoutRooms& rooms) {
  const auto index = static_cast<size_t>(WorldMgrUtils::GetRandomVal(0, rooms.Count()));
  const LayoutRoom room = rooms[index];
  rooms.RemoveAt(index);
  return room;
}

void PlaceSpecialRooms(const WorldGenResult& world, LayoutRooms& deadEnds) {
  const WorldGenInputParams& wanted = *world.InputParams;
  const auto present = [&](::EWorldRoomFuncType function) { return CountOf(world.Rooms, function); };
  // Bosses and shops that the layout already has are subtracted: 3 little bosses wanted and 1
  // present leaves 2 to place. A negative result places none. Rest and gamble rooms are placed in
  // full number.
  const std::pair<::EWorldRoomFuncType, int32_t> missing[] = {
      {::EWorldRoomFuncType_BigBoss, wanted.BigBossCount - present(::EWorldRoomFuncType_BigBoss)},
      {::EWorldRoomFuncType_LittleBoss, wanted.LittleBossCount - present(::EWorldRoomFuncType_LittleBoss)},
      {::EWorldRoomFuncType_Shop, wanted.ShopRoomCount - present(::EWorldRoomFuncType_Shop)},
      {::EWorldRoomFuncType_Rest, wanted.RestRoomCount},
      {::EWorldRoomFuncType_Gamble, wanted.GambleRoomCount}};
  // The order is the priority when dead ends are scarce. With 4 of them and 1 big boss, 2 little
  // bosses, 1 shop, 1 rest and 1 gamble room missing, the last two get no place.
  for (const auto& [function, count] : missing) {
    for (int32_t i = 0; i < count && !deadEnds.empty(); ++i) TakeRandom(deadEnds)->FuncType = function;
  }
}

void PlaceTransfers(const WorldGenResult& world) {
  for (const LayoutRoom& room : world.Rooms) {
    // Dead ends and forks both get a transfer, as does everything right below the start. Elsewhere
    // a room with exactly one child keeps its path as it was.
    if (IsBelowStart(world, *room) || room->ChildrenId.size() != 1)
      room->PathFunc = WorldGenResultRoom::PathFuncType::Transfer;
  }
}

// In dead ends as long as there are any, then on ways.
void PlaceBonuses(const WorldGenResult& world, const LayoutRooms& deadEnds) {
  // With 5 bonuses and 3 dead ends left, 3 go into rooms and 2 onto ways.
  int32_t left = world.InputParams->RandomBonusCount;
  for (int32_t i = 0; i < deadEnds.Count() && left > 0; ++i, --left) {
    // A generic end turns into a plain room here, as the bonus is told by the flag and not by the
    // function.
    deadEnds[static_cast<size_t>(i)]->FuncType = ::EWorldRoomFuncType_None;
    deadEnds[static_cast<size_t>(i)]->RoomHasBonus = true;
  }
  for (; left > 0; --left) {
    // Gathered anew for each bonus, because the one just placed rules out the ways next to it.
    LayoutRooms candidates;
    for (const LayoutRoom& room : world.Rooms) {
      const bool isOnWay = room->PathFunc == WorldGenResultRoom::PathFuncType::None && world.FindRoom(room->ParentId) &&
                           !IsBelowStart(world, *room);
      if (isOnWay && !IsNearSpecial(world, room)) candidates.push_back(room);
    }
    // Bonuses that find no place are dropped without a message.
    if (candidates.empty()) return;
    TakeRandom(candidates)->PathHasBonus = true;
  }
}

}  // namespace

void WorldMgrUtils::DistributeRandomSpecialRooms(WorldGenResult& world) {
  FSP_TRACK(557);
  // The steps below dereference the parameters, so a world without them gets default ones.
  if (!world.InputParams) world.InputParams = MakeRef<WorldGenInputParams>();
  LayoutRooms deadEnds;
  for (const LayoutRoom& room : world.Rooms) {
    // Flags from before would make neighbours look special and keep bonuses away.
    room->RoomHasBonus = room->PathHasBonus = false;
    const bool isFree = room->FuncType == ::EWorldRoomFuncType_None || room->FuncType == ::EWorldRoomFuncType_GenericEnd;
    if (isFree && room->ChildrenId.empty()) deadEnds.push_back(room);
  }
  PlaceSpecialRooms(world, deadEnds);
  PlaceTransfers(world);
  PlaceBonuses(world, deadEnds);
}

void WorldMgrUtils::FillRemainingGenericEnds(WorldGenResult& world) {
  for (const LayoutRoom& room : world.Rooms) {
    if (room->FuncType == ::EWorldRoomFuncType_GenericEnd) room->FuncType = ::EWorldRoomFuncType_None;
  }
}

// An empty name means that no row fits. The uses are only read here, so whoever uses the drawn
// name has to count it.
std::string WorldMgrUtils::GetRandomWorldRoomFromPool(const std::string& theme, ::EWorldRoomType doors,
                                                      ::EWorldRoomFuncType function, const RoomUses& uses) {
  FSP_TRACK(558, static_cast<int32_t>(doors), static_cast<int32_t>(function));
  List<std::string> stages, unused;
  for (const WorldRoomRandomPoolRow& row : Xlsx::WorldRoomRandomPool()) {
    if (row.Theme() != theme || row.WorldRoomType() != doors || row.WorldRoomFuncType() != function) continue;
    stages.push_back(row.WorldRoomName());
    if (!uses.Find(row.WorldRoomName())) unused.push_back(row.WorldRoomName());
  }
  if (stages.empty()) {
    Moxa::Debug::LogTool::LogError("GamePlay", Format("WorldRoomRandomPool not found: {0}, {1}", static_cast<int32_t>(doors),
                                                      EnumText("EWorldRoomFuncType", function)));
    return {};
  }
  // Stages not used yet come first; repeats are allowed once all fitting ones were used.
  const List<std::string>& pool = unused.empty() ? stages : unused;
  return pool[static_cast<size_t>(GetRandomVal(0, pool.Count()))];
}

std::string WorldMgrUtils::PathConnectivityIndexToName(const std::string& theme, ::EWorldRoomType doors) {
  FSP_TRACK(559, static_cast<int32_t>(doors));
  List<std::string> ways;
  for (const WorldPathRandomPoolRow& row : Xlsx::WorldPathRandomPool()) {
    if (row.Theme() == theme && row.WorldPathType() == doors) ways.push_back(row.WorldPathName());
  }
  // No match gives an empty name, here without an error in the log.
  return ways.empty() ? "" : ways[static_cast<size_t>(GetRandomVal(0, ways.Count()))];
}

::EWorldRoomType WorldMgrUtils::GetRoomConnectivityType(const std::array<int32_t, 4>& connectivity) {
  const auto& [up, right, down, left] = connectivity;
  // Each flag must be 0 or 1 and stands for one bit: doors to the right and left, {0, 1, 0, 1},
  // give 4 + 1 = 5.
  return static_cast<::EWorldRoomType>(up * 8 + right * 4 + down * 2 + left);
}

::EWorldRoomType WorldMgrUtils::GetConnectionByPathDir(WorldGenAxisDirection direction) {
  return WorldGenDefine::IsAxisDirHorizontal(direction) ? ::EWorldRoomType_LR : ::EWorldRoomType_UD;
}

}  // namespace zarn
