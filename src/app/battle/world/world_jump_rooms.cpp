/*
 * Gives rooms that start a jump a destination room each, with content drawn from the config pool,
 * and sets them in a row beyond the right edge of the rooms in RoomsStList. The two rooms of a
 * jump know each other by id. The finish room is placed from the same edge and distance. Sanbuffs
 * go to little boss spawns that are already in RoomsStList, so those have to be added first.
 */
#include <algorithm>

#include "app/battle/world/world_mgr_random_room_gen.h"
#include "config/messages.h"
#include "config/xlsx/explore_misc.h"
#include "config/xlsx/misc.h"
#include "config/xlsx/world_jump_room_pool.h"
#include "engine/core/format.h"
#include "explore_dungeon.pb.h"
#include "framework/debug/log_tool.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using RoomType = ::EExploreDungeonRoomDetailType;
using RoomStatus = WorldMgr::RoomStatus;

// Four default screen widths: 4 * 20 = 80 units.
float JumpDistance() { return 4 * WorldMgr::ScreenViewportSizeDefault.x; }

// Draws without putting back. The bag must not be empty, and the item is copied out before its
// slot is removed.
template <class T> T TakeFrom(List<T>& bag) {
  const auto index = static_cast<size_t>(WorldMgrUtils::GetRandomVal(0, bag.Count()));
  const T taken = bag[index];
  bag.RemoveAt(index);
  return taken;
}

}  // namespace

// Rooms that one jumps to stand in a row, to the right of all that one explores.
void WorldMgrRandomRoomGen::procBossOrJumpRooms() {
  for (const auto& [jump, spawn] : WorldMgrUtils::s_JumpRoom2SpawnRoomTypes) procBossOrJumpRooms_OneType(jump, spawn);
}

void WorldMgrRandomRoomGen::procBossOrJumpRooms_OneType(RoomType jump, RoomType spawn) {
  FSP_TRACK(556, static_cast<int32_t>(jump));
  List<RoomStatus> jumpRooms;
  // The list holds shared pointers, so writes through it reach the rooms in RoomsStList, while the
  // loop below doesn't depend on that list as rooms are added.
  std::ranges::copy_if(RoomsStList, std::back_inserter(jumpRooms),
                       [jump](const RoomStatus& room) { return room->roomdetailtype() == jump; });
  if (jumpRooms.empty()) return;

  List<WorldJumpRoomPoolRow> pool, allowed;
  const Ref<WorldGenInputParams> input = WorldGenRes->InputParams;
  for (const WorldJumpRoomPoolRow& row : Xlsx::WorldJumpRoomPool()) {
    if (row.DetailType() != spawn || row.Pool() != Pool) continue;
    pool.push_back(row);
    // Without input parameters there is no history, and every row of the pool is allowed.
    if (!input || !input->ExludeByHistory.Contains(row.ExcludeByHistoryStage())) allowed.push_back(row);
  }
  if (pool.empty()) {
    Moxa::Debug::LogTool::LogError(
        "GamePlay", Format("no roompool found for {0},{1}", EnumText("EExploreDungeonRoomDetailType", spawn), Pool));
    return;
  }
  if (allowed.empty()) allowed = pool;  // rather one that was there before than none

  float x = RightEdge() + JumpDistance();
  List<WorldJumpRoomPoolRow> bag;
  for (int32_t i = 0; i < jumpRooms.Count(); ++i) {
    // A row comes again only after all the others had their turn: with 2 allowed rows and 5 jump
    // rooms the bag is filled three times.
    if (bag.empty()) bag = allowed;
    const WorldJumpRoomPoolRow row = TakeFrom(bag);
    ::STExploreDungeon_RoomStatus& from = *jumpRooms[static_cast<size_t>(i)];
    // Must be set before the call below, which copies the id from this room to its destination.
    from.set_roomdetailcontentid(row.Id());
    const RoomStatus room = addOneJumpDestRoom(from, spawn, row.StageName(), x);
    room->set_roomrewardindex(i + 1);
    // Measured from the real right edge of the new room, so wide rooms don't run into the next:
    // one that ends at 130 puts the next at 210.
    x = WorldMgrUtils::RoomStatusGlobalRect(*room).xMax() + JumpDistance();
  }
}

RoomStatus WorldMgrRandomRoomGen::addOneJumpDestRoom(::STExploreDungeon_RoomStatus& from, RoomType type,
                                                     const std::string& res, float x) {
  const RoomStatus room = AddRoom(type, res, m_miscRoomIdGen++, {x, 0});
  room->set_roomdetailcontentid(from.roomdetailcontentid());
  room->set_monsterscorebudget(1);
  room->set_monsterscoreremain(1);
  room->add_jumproomids(from.roomid());
  from.add_jumproomids(room->roomid());
  return room;
}

void WorldMgrRandomRoomGen::addSanbuffToBossRoom() {
  const auto buffs = Xlsx::Misc().First().ExploreMisc().BossSanbuffPool();
  List<int32_t> bag(buffs.begin(), buffs.end());
  for (const RoomStatus& room : RoomsStList) {
    if (room->roomdetailtype() != ::EExploreDungeonRoomDetailType_LittleBossSpawn) continue;
    // Each entry of the pool is given once; when they run out, the remaining rooms are left as
    // they are.
    if (bag.empty()) return;
    room->set_sanbuffid(TakeFrom(bag));
  }
}

void WorldMgrRandomRoomGen::addFinishRoom() {
  const Vector2 position(RightEdge() + JumpDistance(), 0);
  AddRoom(::EExploreDungeonRoomDetailType_Finish, "Rest/FinishRoom", m_miscRoomIdGen++, position);
}

float WorldMgrRandomRoomGen::RightEdge() const {
  float edge = -9999;
  for (const RoomStatus& room : RoomsStList) edge = std::max(edge, WorldMgrUtils::RoomStatusGlobalRect(*room).xMax());
  return edge;
}

}  // namespace zarn
