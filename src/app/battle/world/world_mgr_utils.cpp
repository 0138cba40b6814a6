/*
 * Holds static helpers for looking up stages, sorting room types, measuring rectangles and saving
 * a run. The stage lookup rests on one store that is loaded at first use and then shared, and the
 * room rectangles that decide about overlaps are built on that lookup. For saving, the live world
 * is first gathered into a message, which is then turned into bytes; parsing goes the other way
 * and throws on broken data.
 */
#include "app/battle/world/world_mgr_utils.h"

#include <algorithm>

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/world/world_room_model_logic.h"
#include "config/messages.h"
#include "engine/core/format.h"
#include "explore_dungeon.pb.h"
#include "framework/asset/asset_manager.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

using RoomType = ::EExploreDungeonRoomDetailType;

// Both type checks below read this table, so a new pair changes them together. Start counts as a
// room one jumps out of because it stands on the left here.
const List<std::pair<RoomType, RoomType>> WorldMgrUtils::s_JumpRoom2SpawnRoomTypes{
    {::EExploreDungeonRoomDetailType_LittleBossJump, ::EExploreDungeonRoomDetailType_LittleBossSpawn},
    {::EExploreDungeonRoomDetailType_BigBossJump, ::EExploreDungeonRoomDetailType_BigBossSpawn},
    {::EExploreDungeonRoomDetailType_Start, ::EExploreDungeonRoomDetailType_ShopSpawn},
    {::EExploreDungeonRoomDetailType_RestJump, ::EExploreDungeonRoomDetailType_RestSpawn},
    {::EExploreDungeonRoomDetailType_GambleJump, ::EExploreDungeonRoomDetailType_GambleSpawn},
    {::EExploreDungeonRoomDetailType_EliteJump, ::EExploreDungeonRoomDetailType_EliteSpawn},
    {::EExploreDungeonRoomDetailType_RandomEventJump, ::EExploreDungeonRoomDetailType_RandomEventSpawn},
};

Ptr<StageInfoStore> WorldMgrUtils::StageInfos() {
  // A failed load leaves the pointer null, so the next call tries again.
  if (!m_stageInfos)
    m_stageInfos = Moxa::Asset::AssetHelper::LoadAsset<StageInfoStore>("GamePlay/Map/StageInfoStore/StageInfos", {});
  return m_stageInfos;
}

// Searches by exact name and gives null for an unknown stage or when the store is missing; callers
// use that to reject a drawn name.
Ref<StageInfoModelBrief> WorldMgrUtils::GetStageInfoModelByRes(const std::string& res) {
  const Ptr<StageInfoStore> store = StageInfos();
  if (!store) return {};
  const auto found = std::ranges::find(store->stageInfos, res, [](const auto& brief) { return brief->Name; });
  return found != store->stageInfos.end() ? *found : nullptr;
}

bool WorldMgrUtils::IsOutboundsRoomType(RoomType type) {
  const auto isSpawn = [type](const auto& pair) { return pair.second == type; };
  // Finish has no pair in the table and has to be named separately.
  return type == ::EExploreDungeonRoomDetailType_Finish || std::ranges::any_of(s_JumpRoom2SpawnRoomTypes, isSpawn);
}

bool WorldMgrUtils::IsJumpOutRoomDetailType(RoomType type) {
  return std::ranges::any_of(s_JumpRoom2SpawnRoomTypes, [type](const auto& pair) { return pair.first == type; });
}

int32_t WorldMgrUtils::GetRandomVal(int32_t min, int32_t max) {
  FSP_TRACK(577, min, max);
  return BattleUtils::RandomRangeInt(min, max);
}

Rect WorldMgrUtils::RoomStatusGlobalRect(const ::STExploreDungeon_RoomStatus& room) {
  const Ref<StageInfoModelBrief> brief = GetStageInfoModelByRes(room.modelres());
  // A stage without a brief still takes up a place of 1 x 1 at its position.
  return {{room.positionx(), room.positiony()}, brief ? brief->WallSize() : Vector2(1, 1)};
}

Rect WorldMgrUtils::MergeRect(Rect a, Rect b) {
  const Vector2 min(std::min(a.x, b.x), std::min(a.y, b.y)), max(std::max(a.xMax(), b.xMax()), std::max(a.yMax(), b.yMax()));
  return {min, max - min};
}

Vector2 WorldMgrUtils::GetPointRoomDistance(Vector2 point, Rect room) {
  // Signed, not absolute: for a room from 0 to 10, a point at -3 gives -3, one at 14 gives 4, and
  // one on the border gives 0.
  const auto distance = [](float at, float from, float to) { return at < from ? at - from : at > to ? at - to : 0; };
  return {distance(point.x, room.x, room.xMax()), distance(point.y, room.y, room.yMax())};
}

std::shared_ptr<::STExploreDungeon> WorldMgrUtils::GetCurrentExploreDungeonRoomStatus(WorldMgr& world) {
  FSP_TRACK(578);
  auto run = std::make_shared<::STExploreDungeon>();
  for (const Ptr<WorldRoomModelLogic>& room : world.m_stages) {
    // Has to come before the copy below, which takes SaveData as it stands at that moment. Rooms
    // without SaveData are left out of the run.
    if (room->Status == WorldRoomLogicStatus::Active) room->RefreshRemainScoreInCurBattle();
    if (room->SaveData) *run->add_rooms() = *room->SaveData;
  }
  // Each pixel becomes one entry in buffer order, the order in which WorldMgrFogOfWar::Load fills
  // its buffer.
  if (world.FogOfWar) run->mutable_map_fog()->Add(world.FogOfWar->ColorBuffer.begin(), world.FogOfWar->ColorBuffer.end());
  return run;
}

std::shared_ptr<::STExploreDungeon> WorldMgrUtils::ParseSTExploreDungeon(const Bytes& data) {
  auto run = std::make_shared<::STExploreDungeon>();
  if (!ParseMessage(*run, std::string(data.begin(), data.end()))) throw MessageError("broken data of STExploreDungeon");
  return run;
}

Bytes WorldMgrUtils::SerializeSTExploreDungeon(std::shared_ptr<::STExploreDungeon> run) {
  // No run gives empty bytes instead of an error.
  if (!run) return {};
  const std::string data = ProtoExtension::ByteString(*run);
  return {data.begin(), data.end()};
}

void WorldMgrUtils::PlayerSelfTeleport(Vector2 position) {
  BLLScriptManager::Call({}, "BattleExplorePlayerSelfTeleport", Format("{0},{1}", position.x, position.y));
}

void WorldMgrUtils::ResetWorldMoveBounds() {
  // Opens a square from -5000 to 5000 on both axes.
  BattleBase::Cur->SetCamAndPlayerBoundsRegion({-5000, -5000, 10000, 10000}, false, {});
}

}  // namespace zarn
