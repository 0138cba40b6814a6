/*
 * Turns saved room states into live room objects and keeps them going during a battle. Building
 * stores the states, creates one room logic for each that has a model, and fills the space between
 * them with a background. In each frame the own player's position decides the current room, and
 * that in turn drives fog and minimap; the rooms' own states are refreshed at a slower pace. The
 * minimap is created from the built rooms, so it has to come after them. Release ends the
 * subscription that the constructor made.
 */
#include "app/battle/world/world_mgr.h"

#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/core/played_here.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/map/map_data.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/world/world_mgr_background_fill.h"
#include "app/battle/world/world_mgr_utils.h"
#include "app/battle/world/world_room_model_logic.h"
#include "app/ui/window/js_ui_window.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "explore_dungeon.pb.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "host/utility/trans_query.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// The first match in list order wins, and null means that none fits.
template <class F> Ptr<WorldRoomModelLogic> FindRoom(const WorldMgr::Rooms& rooms, F&& fits) {
  const auto found = std::ranges::find_if(rooms, fits);
  return found != rooms.end() ? *found : nullptr;
}

}  // namespace

WorldMgr::WorldMgr(Ptr<BattleBase> owner) : Owner(owner) {
  FSP_TRACK(560);
  m_root = Moxa::Asset::AssetHelper::InstantiatePrefab("GamePlay/Logic/SceneRoot");
  // Without the prefab this stays null, and so does the parent handed to new rooms.
  if (m_root) m_logicTransfrom = m_root->transform().Find("LogicRoot");
  BattleListener::PlayerDie.Add({this, &WorldMgr::NotifyPlayerDie});
}

void WorldMgr::Release() {
  FSP_TRACK(561);
  // Has to name the same object and method as the constructor did, so that this very entry is
  // removed.
  BattleListener::PlayerDie.Remove({this, &WorldMgr::NotifyPlayerDie});
}

// ---- Building

void WorldMgr::InstantiateRoomModelsFromRoomStSave(List<RoomStatus> rooms, List<Fp2> positions) {
  // The order matters: the rooms are built from the two stored lists, and the fill takes its holes
  // from the finished rooms. The states are shared pointers, so the rooms work on the same data as
  // the caller.
  FSP_TRACK(562, rooms.Count());
  m_GenerateRoomDataList = std::move(rooms);
  m_GeneratePosList = std::move(positions);
  instantiateRoomModels();
  instantiateOutRoomFill();
  ScoreLogic->InitStart();
}

void WorldMgr::instantiateRoomModels() {
  // Only empties the list. The objects of earlier rooms are destroyed in RemoveAllRooms.
  m_stages.clear();
  CurrentRoom = nullptr;
  m_refreshRoomStatusEllaps = 999;  // at once
  for (size_t i = 0; i < m_GenerateRoomDataList.size(); ++i) {
    const ::STExploreDungeon_RoomStatus& status = *m_GenerateRoomDataList[i];
    // Positions may be missing, or be fewer than the rooms; those without one use the saved
    // position, turned into fixed point.
    const Fp2 position =
        i < m_GeneratePosList.size() ? m_GeneratePosList[i] : Fp2(Fp(status.positionx()), Fp(status.positiony()));
    // A state without a model brief is skipped, so a place in m_stages need not match the place in
    // m_GenerateRoomDataList.
    if (const auto room = newRoomLogicGameObjectAndComponent(m_GenerateRoomDataList[i], position)) m_stages.push_back(room);
  }
  // Only online modes other than PVP go on to the loop below.
  if (!PvpDefine::IsOnlineMode() || PvpDefine::IsPVPGameMode()) return;  // the arena does it, once it has a grid
  for (const Ptr<WorldRoomModelLogic>& room : m_stages) {
    room->PlaceInPhysics();
    room->HideModels();
  }
}

Ptr<WorldRoomModelLogic> WorldMgr::newRoomLogicGameObjectAndComponent(RoomStatus room, Fp2 position) {
  const Ref<StageInfoModelBrief> brief = WorldMgrUtils::GetStageInfoModelByRes(room->modelres());
  if (!brief) {
    Moxa::Debug::LogTool::LogError("GamePlay",
                                   "newRoomLogicGameObjectAndComponent: no model brief found for: " + room->modelres());
    return {};
  }
  const Ptr<GameObject> object = GameObject::Create(brief->Name + "|" + std::to_string(room->roomid()), m_logicTransfrom);
  // The object stands at the saved float position, while the logic gets the fixed-point one, which
  // can differ when positions were passed in.
  object->transform().SetLocalPosition({room->positionx(), room->positiony()});
  const auto logic = object->AddComponent<WorldRoomModelLogic>();
  // The state is moved away here, so `room` must not be used after this call.
  logic->DoAwake(this, std::move(room), position);
  return logic;
}

Ptr<WorldRoomModelLogic> WorldMgr::BuildFinishSingleRoom(const std::string& res, Vector2 position) {
  // The new state goes only into the room, not into m_GenerateRoomDataList, so GetRoomSaveDataById
  // doesn't find it.
  FSP_TRACK(563);
  const auto status = std::make_shared<::STExploreDungeon_RoomStatus>();
  status->set_roomdetailtype(::EExploreDungeonRoomDetailType_Finish);
  status->set_modelres(res);
  status->set_positionx(position.x);
  status->set_positiony(position.y);
  const Ptr<WorldRoomModelLogic> room = newRoomLogicGameObjectAndComponent(status, {});
  if (room) m_stages.push_back(room);
  return room;
}

void WorldMgr::instantiateOutRoomFill() {
  if (m_stages.empty()) return;
  List<Rect> holes;
  for (const Ptr<WorldRoomModelLogic>& room : m_stages) holes.push_back(room->GlobalRect());
  // Starts with a real room instead of an empty rectangle, which would pull the origin into the
  // total.
  Rect total = holes[0];
  for (const Rect& hole : holes) total = WorldMgrUtils::MergeRect(total, hole);
  // The arena gets 30 more on each side: 100 by 80 becomes 160 by 140.
  if (PvpDefine::IsPVPGameMode()) total = {total.x - 30, total.y - 30, total.width + 60, total.height + 60};

  const Ptr<GameObject> prefab = WorldMgrBackgroundFill::GetPrefab();
  OutroomFills = GameObject::Instantiate(prefab, m_logicTransfrom);
  if (!OutroomFills) return;
  Moxa::Asset::AssetHelper::RetainAsset(prefab, OutroomFills);  // its pictures as well
  // The fill hangs below the same parent as the rooms, and with no offset, turn or scale of its
  // own its mesh lines up with them.
  OutroomFills->transform().SetLocalPosition({});
  OutroomFills->transform().SetLocalRotation({});
  OutroomFills->transform().SetLocalScale({1, 1, 1});
  if (const auto fill = OutroomFills->GetComponent<WorldMgrBackgroundFill>()) fill->GenerateOutRoomFill(total, holes);
}

void WorldMgr::RemoveAllRooms(bool removeRooms, bool removeFill) {
  FSP_TRACK(564);
  if (removeRooms) {
    PhysicsUtility::ClearPhysicsWorld();
    for (const Ptr<WorldRoomModelLogic>& room : m_stages) {
      room->SetActive(false);
      GameObject::Destroy(&room->gameObject());
    }
    m_stages.clear();
  }
  // The member is null before the object goes, so a second call finds nothing to destroy.
  if (removeFill && OutroomFills) GameObject::Destroy(std::exchange(OutroomFills, nullptr));
}

void WorldMgr::CreateMiniMapAndFog(const std::string& widget) {
  if (m_stages.empty()) return;
  Rect rooms = m_stages[0]->GlobalRect();
  for (const Ptr<WorldRoomModelLogic>& room : m_stages) {
    // Rooms of an outside type, wherever they stand, don't stretch the map.
    const bool isOutside = WorldMgrUtils::IsOutboundsRoomType(room->SaveData->roomdetailtype());
    if (!isOutside) rooms = WorldMgrUtils::MergeRect(rooms, room->GlobalRect());
  }
  // The farthest reach from the origin to either side, plus a screen. Rooms from x = -30 to 50
  // give max(50, 30) + 20 = 70, which makes 35 fog pixels.
  const Vector2 extent = Vector2(std::max(rooms.xMax(), -rooms.x), std::max(rooms.yMax(), -rooms.y)) + ScreenViewportSize;
  FogOfWar = MakeRef<WorldMgrFogOfWar>(
      Vector2Int(RoundHalfEven(extent.x * WorldPos2FogPixel), RoundHalfEven(extent.y * WorldPos2FogPixel)));

  // Any link of this chain may be missing. MiniMap is then null, and opening or updating it does
  // nothing.
  const Ptr<JsUIWindow> ui = Owner->BattleScene ? Owner->BattleScene->BattleUIRoot : nullptr;
  MinimapWidget = ui ? TransQuery::QueryTransform(&ui->transform(), widget) : nullptr;
  MiniMap = MinimapWidget ? MinimapWidget->GetComponentInChildren<WorldMinimapBase>(true) : nullptr;
  if (MiniMap) MiniMap->CreateMinimap(m_stages, extent, FogOfWar->MaskTex);
}

void WorldMgr::OpenMiniMap() {
  if (MiniMap) MiniMap->OpenMiniMap(true);
}

void WorldMgr::ForceSetCameraMapParam(Ptr<GameObject> object) {
  if (const auto data = object ? object->GetComponent<MapData>() : nullptr) data->ForceSetCameraMapParam();
}

// ---- In each frame

void WorldMgr::DoUpdate(DeltaTimeAndScale time) {
  const Ptr<PlayerObj> player = Owner->PlayerSelf;
  if (!player) return;
  m_refreshRoomStatusEllaps += time.m_DeltaTime;
  // Must be more than half: with steps of 0.125 the fourth frame reaches 0.5 and the fifth
  // refreshes. What goes beyond is dropped by the reset.
  if (m_refreshRoomStatusEllaps > Fp::Point5) {
    m_refreshRoomStatusEllaps = 0;
    refreshRoomStatus();
  }
  // Looked up in each frame, not only on a refresh, and null while the player is in no room.
  CurrentRoom = FindRoomByPos(player->PositionFp());
  UpdateFogAndMinimap(player);
}

void WorldMgr::UpdateFogAndMinimap(Ptr<PlayerObj> player) {
  // Between rooms the widget keeps the state it had, since this returns before it is switched.
  if (!MiniMap || !MinimapWidget || !FogOfWar || !CurrentRoom) return;
  const bool isOutside = WorldMgrUtils::IsOutboundsRoomType(CurrentRoom->SaveData->roomdetailtype());
  const bool isShown = !isOutside && !player->Attr->IsHPZero();
  MinimapWidget->gameObject().SetActive(isShown);
  const Vector2 place = player->Position();
  // Compared squared, so the player has to move more than one unit before fog and map are touched
  // again. The far start value of m_lastUpdatePlayerPos lets the first update through.
  if (!isShown || (place - m_lastUpdatePlayerPos).SqrMagnitude() <= 1) return;
  m_lastUpdatePlayerPos = place;
  FogOfWar->EraseRound(place.x * WorldPos2FogPixel, place.y * WorldPos2FogPixel);
  MiniMap->UpdatePosInMinimap();
}

void WorldMgr::refreshRoomStatus() {
  // Works on the current battle, not on Owner, unlike the callers that check for a player first.
  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  if (!player) return;
  const bool isArena = PvpDefine::IsPVPGameMode();
  const Ptr<PlayerObj> seen = isArena ? OnlineMode::Current->MainPlayer() : nullptr;
  // Who walks through it from several devices, wakes it for all.
  const List<Ptr<PlayerObj>> players =
      PvpDefine::IsOnlineMode() ? BattleBase::Cur->GetAllMainPlayers() : List<Ptr<PlayerObj>>{player};
  for (size_t i = 0; i < m_stages.size(); ++i) {
    // In the arena the rooms are refreshed for the main player alone, elsewhere for the whole
    // list.
    if (isArena) m_stages[i]->RefreshStatusPvp(seen);
    else m_stages[i]->RefreshStatus(players);
  }
}

void WorldMgr::ForceRefreshRoomStatus() {
  FSP_TRACK(565);
  const Ptr<PlayerObj> player = Owner->PlayerSelf;
  if (!player) return;
  // Set before the refresh here, whereas DoUpdate does it afterwards. The timer isn't reset, so
  // the regular refresh still comes when it is due.
  CurrentRoom = FindRoomByPos(player->PositionFp());
  refreshRoomStatus();
}

void WorldMgr::UpdateBattleLevelLogic(DeltaTimeAndScale time) {
  // Level scripts run in here. The index and the copied pointer keep the loop valid even if the
  // list changes meanwhile.
  for (size_t i = 0; i < m_stages.size(); ++i) {
    const Ptr<WorldRoomModelLogic> room = m_stages[i];
    if (room->Status == WorldRoomLogicStatus::Active && room->m_BllContainer)
      room->m_BllContainer->DoUpdate(time.m_DeltaTime);
  }
}

// ---- Finding rooms

Ptr<WorldRoomModelLogic> WorldMgr::FindRoomByPos(Fp2 position) const {
  return FindRoom(m_stages, [&](const auto& room) { return room->CheckPlayerIn(position); });
}

Ptr<WorldRoomModelLogic> WorldMgr::FindCurrentPlayerRoom() {
  // Searches only when there is no current room; otherwise the answer is the one from the last
  // lookup.
  if (!CurrentRoom && Owner->PlayerSelf) CurrentRoom = FindRoomByPos(Owner->PlayerSelf->PositionFp());
  return CurrentRoom;
}

Ptr<WorldRoomModelLogic> WorldMgr::FindClosestRoomByPos(Fp2 position) const {
  Ptr<WorldRoomModelLogic> closest;
  // Rooms at 9999 or farther are never chosen, so the result can be null even when there are
  // rooms.
  Fp least = 9999;
  for (const Ptr<WorldRoomModelLogic>& room : m_stages) {
    const Fp distance = room->GetPointDistance(position);
    // On a tie the earlier room stays. Distances 12, 5, 0, 3 give the third room, and the fourth
    // is not asked.
    if (distance >= least) continue;
    closest = room;
    least = distance;
    if (distance <= Fp::Zero) break;
  }
  return closest;
}

WorldMgr::RoomStatus WorldMgr::GetRoomSaveDataById(int32_t id) const {
  // Searches the saved states, so it also finds rooms for which no model could be built.
  const auto found = std::ranges::find(m_GenerateRoomDataList, id, [](const RoomStatus& room) { return room->roomid(); });
  return found != m_GenerateRoomDataList.end() ? *found : nullptr;
}

Ptr<WorldRoomModelLogic> WorldMgr::GetRoomModelById(int32_t id) const {
  return FindRoom(m_stages, [id](const auto& room) { return room->RoomId() == id; });
}

Ptr<WorldRoomModelLogic> WorldMgr::GetRoomModelByIndex(int32_t index) const {
  return FindRoom(m_stages, [index](const auto& room) { return room->RoomIndex() == index; });
}

WorldMgr::Rooms WorldMgr::GetRoomModelsByType(int32_t type) const {
  Rooms rooms;
  std::ranges::copy_if(m_stages, std::back_inserter(rooms),
                       [type](const auto& room) { return room->RoomDetailType() == type; });
  return rooms;
}

Ptr<StageMapModel> WorldMgr::CurRoomModel() const { return CurrentRoom ? Ptr<StageMapModel>(CurrentRoom->Model) : nullptr; }

Ptr<StageMapModel> WorldMgr::RoomModelAt(int32_t roomIndex) const {
  const Ptr<WorldRoomModelLogic> room = GetRoomModelByIndex(roomIndex);
  return room ? Ptr<StageMapModel>(room->Model) : nullptr;
}

// ---- What happens in them

void WorldMgr::NotifyPlayerDie(Ptr<PlayerObj> dead, Ptr<PlayerObj>) {
  FSP_TRACK(566);
  if (PvpDefine::IsPVPGameMode()) return;
  // In local coop one death doesn't end the battle as long as main players are left.
  const bool isOneLeft = Owner->IsLocalCoopMode && !Owner->GetAllMainPlayers().empty();
  // Monsters count for the score in online modes too; only the defeat is left out there.
  if (dead->IsMonster()) ScoreLogic->MonsterKilled(dead);
  else if (IsPlayedHere(*dead) && !isOneLeft && !PvpDefine::IsOnlineMode())
    Owner->TriggerBattleLose();  // scripts know when a team has lost
}

bool WorldMgr::NotifyPlayerInteract(Ptr<InteractableObj>) {
  FSP_TRACK(567);
  return false;
}

void WorldMgr::OnRoomContentInitializing(Ptr<WorldRoomModelLogic> room) { JsRoomContentInit(room); }

}  // namespace zarn
