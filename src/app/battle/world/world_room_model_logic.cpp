/*
 * Keeps one room of the world in step with the players. DoAwake ties it to its saved record, loads
 * its stage and hides it; from then on RefreshStatus moves it between asleep, shown and populated
 * by how near the players are, while RefreshStatusPvp only shows or hides it. Monsters are bought
 * from a score budget in SaveData, and falling asleep writes back what the living ones are worth,
 * so the next visit knows what is left. The geometry at the end uses fixed-point values online and
 * the float transform otherwise.
 */
#include "app/battle/world/world_room_model_logic.h"

#include <algorithm>
#include <tuple>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/map/fixed_twins.h"
#include "app/battle/map/map_data.h"
#include "app/battle/map/scene_destruct_actor_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/scene/scene_destructable_actor.h"
#include "app/battle/spawn/random_spawn.h"
#include "app/battle/world/world_mgr_utils.h"
#include "app/render/material/map_resource_manager.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/worldgen/stage/stage_boundary_gen_comp.h"
#include "config/xlsx_fixed_point/monster_in_explore_config.h"
#include "engine/core/log.h"
#include "explore_dungeon.pb.h"
#include "framework/debug/log_tool.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Moxa::Debug::LogTool;
using ExploreMonster = Ref<MonsterInExploreConfigFixedPointWrap>;

void Warn(const std::string& text) { Log(LogLevel::Warning, "World", text); }

// The monsters of a room.
List<Ref<PlayerObj>> PlayersOfGroup(int32_t group) {
  // A list of its own, holding references, so that killMonstersAndRecycleScore can deactivate
  // players while it walks through them, even if that changes ActorList.
  List<Ref<PlayerObj>> players;
  for (const Ref<ActorBase>& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
    const Ptr<PlayerObj> player = actor->AsPlayer();
    if (player && player->GroupID == group) players.push_back(Ref<PlayerObj>(player));
  }
  return players;
}

// Of those who would live in a room, as many as are left: at least one, since his death may be what opens the way. If
// everybody is worth more, it is who is worth the least.
List<SpawnMonsterAttemptItem> Survivors(const List<SpawnMonsterAttemptItem>& all, Fp score) {
  // Goes through the attempts in order and takes whatever still fits, so a cheap one may follow
  // one that was too dear. With 50 left and scores 30, 40, 20 it takes 30, passes over 40 and
  // takes 20. With 10 left nobody fits, and the one worth 20 comes alone.
  List<SpawnMonsterAttemptItem> left;
  for (const SpawnMonsterAttemptItem& attempt : all) {
    if (attempt.MonsterScore > score) continue;
    score -= attempt.MonsterScore;
    left.push_back(attempt);
  }
  if (left.empty() && !all.empty())
    left.push_back(*std::ranges::min_element(all, {}, &SpawnMonsterAttemptItem::MonsterScore));
  return left;
}

}  // namespace

int32_t WorldRoomModelLogic::RoomId() const { return SaveData ? SaveData->roomid() : 0; }
int32_t WorldRoomModelLogic::RoomIndex() const { return SaveData ? SaveData->roomindex() : 0; }
int32_t WorldRoomModelLogic::RoomDetailType() const { return SaveData ? SaveData->roomdetailtype() : 0; }

// ---- Its stage

void WorldRoomModelLogic::DoAwake(Ptr<WorldMgr> owner, WorldMgr::RoomStatus room, Fp2 rootPos) {
  // Has to run before the other methods, which read Owner, SaveData and ModelBrief without asking
  // whether they are set.
  FSP_TRACK(579, room->roomid(), rootPos);
  Owner = owner;
  SaveData = std::move(room);
  RootPos = rootPos;
  ModelBrief = WorldMgrUtils::GetStageInfoModelByRes(SaveData->modelres());
  const List<MapObjectData> transfers = ModelBrief->GetMapObjsByType(MapObjectType::TransPoint);
  // A stage without transfer points leaves the saved position as it was.
  if (!transfers.empty()) {
    const MapObjectData& chosen = transfers[static_cast<size_t>(WorldMgrUtils::GetRandomVal(0, transfers.Count()))];
    SaveData->set_transferpointlocalposx(chosen.x);
    SaveData->set_transferpointlocalposy(chosen.y);
  }
  TryInstantiateModels(ModelBrief->Name);
  HideModels();
}

// Does nothing once a stage is there, so it can be called on every awakening. After a failure
// Model is null again, and the next call makes a new attempt.
void WorldRoomModelLogic::TryInstantiateModels(const std::string& res) {
  if (Model) return;
  FSP_TRACK(580);
  Model = MakeRef<StageMapModel>(res);
  try {
    LoadModel(res);
  } catch (const std::exception& error) {
    LogTool::LogError("Asset", "没有找到关卡文件 :" + res + " " + error.what());
    Model->Destroy();
    Model = nullptr;
  }
}

void WorldRoomModelLogic::LoadModel(const std::string& res) {
  std::tie(Model->Model, Model->Logic) = MapResourceManager::Instance()->InstanciateLevel(res);
  if (!Model->Model) LogTool::LogError("Asset", "没有找到关卡文件(Model) :" + res);
  else if (!Model->Logic) LogTool::LogError("Asset", "没有找到关卡文件(Logic) :" + res);
  for (const Ptr<GameObject>& part : {Model->Model, Model->Logic}) {
    if (PhysicsUtility::PhysicsType != 0) AddFixedTwins(*part);  // places inside the room
    // The search includes inactive children (true), so elements that are switched on later know
    // the root position as well.
    for (const auto& element : part->GetComponentsInChildren<MapElement>(true)) element->m_pvpRootPos = RootPos;
    part->transform().SetParent(&transform());
    part->transform().SetLocalPosition({});
  }
  const auto data = Model->Model->GetComponentInChildren<MapData>(true);
  if (data && !data->ResName.empty()) Model->Style = data->ResName;
  Model->SetActive(true);
  // Comes last, because the script container is handed the finished Model, with both parts in
  // place and active.
  RestartBLL();
}

void WorldRoomModelLogic::PlaceInPhysics() {
  if (!Model || !Model->Model || !Model->Logic) return;
  SetActive(true);  // what is hidden isn't found
  PhysicsUtility::InitPhysicsWorldByModel(*Model->Model, RootPos);
  PhysicsUtility::InitPhysicsWorldByLogic(*Model->Logic, RootPos);
}

// Reuses the container that is already on the game object, so a restart doesn't add a second one.
void WorldRoomModelLogic::RestartBLL() {
  m_BllContainer = gameObject().GetOrAddComponent<BLLContainer>();
  m_BllContainer->InitFresh(Model, true);
}

// ---- Awake and asleep

void WorldRoomModelLogic::RefreshStatus(Ptr<PlayerObj> player) { RefreshStatus(List<Ptr<PlayerObj>>{player}); }

// One pass takes at most one step: a sleeping room becomes Visible first and can be Active in the
// next pass at the earliest. An Active room never returns to Visible; it stays Active until it
// sleeps. With an empty list nobody sees the room, and it goes to sleep.
void WorldRoomModelLogic::RefreshStatus(const List<Ptr<PlayerObj>>& players) {
  const Vector2 near = Owner->ScreenViewportSize;
  const Rect room = GlobalRect();
  const auto isSeen = [&](Vector2 size) {
    return std::ranges::any_of(players, [&](const auto& one) {
      return room.Overlaps({one->Position() - size * 0.5f, size});
    });
  };
  // Both boxes are centred on the player. With a viewport 20 wide, the room wakes within 15 to
  // either side and fills within 10, so a room whose edge is 12 away is shown but has no random
  // monsters yet.
  const bool isAwake = isSeen(near * 1.5f), isNear = isSeen(near);
  if (Status == WorldRoomLogicStatus::Sleep) {
    if (isAwake) changeStatus_Visible();
  } else if (!isAwake) {
    changeStatus_Sleep();
  } else if (Status == WorldRoomLogicStatus::Visible && isNear) {
    // Told before changeStatus_Active, which may ask the same ScoreLogic for this room's budget.
    if (RoomDetailType() == ::EExploreDungeonRoomDetailType_Normal) Owner->ScoreLogic->OnRoomOpening(BattleBase::Cur, this);
    changeStatus_Active();
  }
}

void WorldRoomModelLogic::changeStatus_Visible() {
  FSP_TRACK(581, RoomId());
  // Set before loading, so a room whose stage fails counts as awake and isn't loaded again on
  // every pass, only after it has slept.
  Status = WorldRoomLogicStatus::Visible;
  TryInstantiateModels(ModelBrief->Name);
  if (!Model) return;
  // Must come before the searches below: they don't ask for inactive children, and a hidden stage
  // would yield nothing.
  Model->SetActive(true);
  for (const auto& placement : Model->Model->GetComponentsInChildren<SceneDestructableActorPlacement>()) {
    const Ptr<ActorBase> made = BattleBase::Cur->SceneDestructActorMgr->CreateSceneDestructActor(placement);
    // The group is how changeStatus_Sleep finds these actors again to destroy them.
    if (const auto actor = Cast<SceneDestructableActor>(made)) actor->GroupID = RoomId();
  }
  const Ptr<Transform> regions = Model->Logic->transform().Find("StartSpawnRegions");
  m_StartSpawnRegionParents = regions ? Ptr<GameObject>(&regions->gameObject()) : nullptr;
  createStartMonster();
  // Called last, when the destructible actors and the start monsters have been made.
  Owner->OnRoomContentInitializing(this);
}

// Runs on every awakening and doesn't touch the score budget, unlike the random monsters.
void WorldRoomModelLogic::createStartMonster() {
  if (!m_StartSpawnRegionParents) return;
  for (const auto& region : m_StartSpawnRegionParents->GetComponentsInChildren<SpawnMonsterProviderRegion>()) {
    if (region->Type() == MapElementType::None) continue;
    for (const SpawnMonsterAttemptItem& attempt : region->GetMonstersToSpawn()) {
      const Ptr<PlayerObj> monster = BattleUtils::SpawnMonsterBySpawnRegionOutputItem(attempt, RoomId(), {});
      // The region hears only of monsters that were really made; an attempt may yield none.
      if (monster) region->MonsterSpawnCallBack(monster);
    }
  }
}

void WorldRoomModelLogic::changeStatus_Active() {
  FSP_TRACK(4095, RoomId());
  Status = WorldRoomLogicStatus::Active;
  SaveData->set_visited(1);
  SpawnRandomMonsters();
}

// The saved pair tells what to do. A budget below 1 means a fresh draw, with new settings from
// ScoreLogic. A budget with something remaining brings that much back. A budget with nothing
// remaining is a room that was cleared, and it stays empty.
void WorldRoomModelLogic::SpawnRandomMonsters() {
  if (SaveData->monsterscorebudget() < 1) {
    int32_t budget = 0, increase = 0;
    Owner->ScoreLogic->GetNextRoomScoreSettings(budget, increase);
    SaveData->set_monsterscorebudget(budget);
    SaveData->set_monsterscoreremain(budget);
    SaveData->set_monsterspawnincrease(increase);
  }
  if (SaveData->monsterscoreremain() > 0) CreateRandomMonster();
}

void WorldRoomModelLogic::CreateRandomMonster() {
  const auto stage = Model && Model->Logic ? Model->Logic->GetComponentInChildren<StageBoundaryGenComp>() : nullptr;
  if (!stage) return;
  List<Ptr<SpawnRegionByPoolAndScore>> regions;
  for (const auto& region : Model->Logic->GetComponentsInChildren<SpawnRegionByPoolAndScore>()) {
    region->MaxCount += SaveData->monsterspawnincrease();
    regions.push_back(region);
  }
  // The draw is made with the full budget even when less remains; the result is cut down
  // afterwards.
  const int32_t budget = SaveData->monsterscorebudget(), remain = SaveData->monsterscoreremain();
  m_QueuedSpawnList =
      BattleExploreModeUtil::GetRandomNpcSpawnsByRegion(SaveData->monsterpoolid(), budget, regions, stage, RoomId());
  if (remain < budget)
    m_QueuedSpawnList = Survivors(m_QueuedSpawnList, Fp(remain));  // shares of a rest would be too small for anybody
  // A copy, so the loop stays valid if anything that spawning sets off replaces the public
  // m_QueuedSpawnList.
  const List<SpawnMonsterAttemptItem> attempts = m_QueuedSpawnList;
  // Counts only monsters that were made, so a failed spawn isn't taken for a kill in
  // RefreshRemainScoreInCurBattle.
  spawnedScore = 0;
  for (const SpawnMonsterAttemptItem& attempt : attempts) {
    const Ptr<PlayerObj> monster = BattleUtils::SpawnMonsterBySpawnRegionOutputItem(attempt, RoomId(), {});
    if (monster) spawnedScore += monster->MonsterScore;
  }
}

// Status changes last, because killMonstersAndRecycleScore counts the living only while it still
// reads Active.
void WorldRoomModelLogic::changeStatus_Sleep() {
  FSP_TRACK(4094, RoomId());
  BattleBase::Cur->SceneDestructActorMgr->DestroyDestructActorByGroupId(RoomId());
  HideModels();
  killMonstersAndRecycleScore();
  Status = WorldRoomLogicStatus::Sleep;
}

void WorldRoomModelLogic::killMonstersAndRecycleScore() {
  // Its monsters come when somebody is near. Before that there are none to count.
  if (Status == WorldRoomLogicStatus::Active) RefreshRemainScoreInCurBattle();
  // The scores have to be counted by now, since this takes the monsters away. Id 0 is also what
  // RoomId gives without a record, so nobody is removed for it.
  if (RoomId() > 0) {
    for (const Ref<PlayerObj>& player : PlayersOfGroup(RoomId())) player->DeactivateOnDeadEnd();
  }
  // With nobody killed the next visit draws anew; else only the rest comes back.
  if (SaveData->monsterscoreremain() < SaveData->monsterscorebudget()) return;
  // Zero in the budget is what makes SpawnRandomMonsters ask for new settings.
  SaveData->set_monsterscorebudget(0);
  SaveData->set_monsterscoreremain(0);
}

// Must run while the monsters are still there; the dead count nothing, and negative scores count
// as 0.
void WorldRoomModelLogic::RefreshRemainScoreInCurBattle() {
  int32_t score = 0;
  for (const Ref<PlayerObj>& player : PlayersOfGroup(RoomId())) {
    if (!player->Attr->IsHPZero()) score += std::max(player->MonsterScore, 0);
  }
  // They may be worth less than the room could have held.
  const bool isWhole =
      SaveData->monsterscoreremain() >= SaveData->monsterscorebudget() && spawnedScore > 0 && score >= spawnedScore;
  // Say the budget is 100 and the monsters made are worth 90. If all live, 90 reaches spawnedScore
  // and the full 100 is kept, which killMonstersAndRecycleScore then clears for a new draw. If one
  // worth 30 died, 60 is kept. On the next visit 60 is below 100, so the room can't count as whole
  // again and keeps just what its living are worth.
  SaveData->set_monsterscoreremain(isWhole ? SaveData->monsterscorebudget() : score);
}

// ---- In the arena

void WorldRoomModelLogic::RefreshStatusPvp(Ptr<PlayerObj> player) {
  // The view is one viewport around the player, without the wider margin of RefreshStatus. During
  // a reconnect no room counts as visible.
  const Fp2 size = Owner->ScreenViewportSizeFp, center = player->PositionFp();
  const RectFp view(center.x - size.x * Fp::Point5, center.y - size.y * Fp::Point5, size.x, size.y);
  const bool isVisible = view.Overlaps(GlobalRectFp()) && !PvpDefine::IsPVPReconnect();
  // Active is never set here; arena monsters come through CreatePvpMonster and not through a
  // change of status.
  Status = isVisible ? WorldRoomLogicStatus::Visible : WorldRoomLogicStatus::Sleep;
  if (!Model) return;
  if (Model->Active() != isVisible) Model->SetActive(isVisible);
  SetPoisonEffect(Model->Active());
}

// Can be called on every refresh: a running effect isn't started twice, and hiding or any state
// but 2 stops it. Showing it needs a loaded Model, which becomes its parent.
void WorldRoomModelLogic::SetPoisonEffect(bool isShown) {
  const Own<BattleScene>& scene = BattleBase::Cur->BattleScene;
  if (isShown && PoisonState == 2) {
    if (PoisonEffect || !scene) return;
    PoisonEffect =
        scene->StartSceneEffectSimple("Scene/PVP_signal_circle_02", PvpDefine::GetFp2Safe(transform().position().XY()));
    if (PoisonEffect) PoisonEffect->transform().SetParent(&Model->Model->transform());
  } else if (PoisonEffect) {
    if (scene) scene->StopSceneEffect(PoisonEffect, true);
    PoisonEffect = nullptr;
  }
}

// Makes at most one monster for each region and returns the ids of the rows that were drawn.
// Regions without a fixed-point place or a fitting category are passed over before the draw, so
// they use up no random number.
List<int32_t> WorldRoomModelLogic::CreatePvpMonster() {
  FSP_TRACK(4093, RoomId());
  List<int32_t> ids;
  if (!Model || !Model->Logic) return ids;
  List<ExploreMonster> pool;
  for (const ExploreMonster& row : XlsxFixedPoint::Xlsx::MonsterInExploreConfigFixedPoint()) {
    if (row->Pool() == SaveData->monsterpoolid()) pool.push_back(row);
  }
  if (pool.empty()) {
    Warn("No Pool " + SaveData->monsterpoolid());
    return ids;
  }
  for (const auto& region : Model->Logic->GetComponentsInChildren<SpawnRegionPvp>()) {
    const auto place = region->GetComponent<TransformFixed>();
    if (!place) {
      Warn("No Fp Component " + region->name());
      continue;
    }
    List<ExploreMonster> rows;
    // The pool is narrowed to the categories that this region allows, and each row left is one
    // entry in the draw.
    std::ranges::copy_if(pool, std::back_inserter(rows),
                         [&](const ExploreMonster& row) { return region->RandCates.Contains(row->Cate()); });
    if (rows.empty()) {
      Warn(std::to_string(region->RandCates.size()));
      for (const std::string& cate : region->RandCates) Warn("Cate = " + cate);
      continue;
    }
    const ExploreMonster row = rows[static_cast<size_t>(BattleUtils::RandomRangeInt(0, rows.Count()))];
    // The region's place is relative to the room, so the root is added: root (40, 0) and place (3,
    // 2) give (43, 2).
    const Fp2 position = RootPos + Fp2(place->globalPos.x, place->globalPos.y);
    ids.push_back(row->MonsterId());
    const Ptr<PlayerObj> monster = SpawnArenaMonster(*row, position);
    // A bornTime of 1 or more marks a boss, which is also reported to the online mode. With
    // several such regions, bossPlayerObj ends up as the last one.
    if (region->bornTime < 1) continue;
    if (OnlineMode::Current) OnlineMode::Current->AddOneBoss(monster, position, region->bornTime);
    bossPlayerObj = monster;
  }
  return ids;
}

// Builds by hand the entry that a spawn region would otherwise supply, so arena monsters take the
// same spawn path as the others.
Ptr<PlayerObj> WorldRoomModelLogic::SpawnArenaMonster(const MonsterInExploreConfigFixedPointWrap& row, Fp2 position) const {
  const auto entry = MakeRef<SpawnRegionMonsterItem>();
  entry->MonsterID = row.MonsterId();
  entry->Tag = row.Tags();
  entry->AI = row.AiRes();
  entry->BornAct = row.BornAction();
  SpawnMonsterAttemptItem attempt{.Pos = position, .Data = entry, .MonsterScore = Fp(row.MonsterScore())};
  attempt.Buffs = BuffsFromBriefStrings(row.BuffList());
  return BattleUtils::SpawnMonsterBySpawnRegionOutputItem(attempt, RoomId(), {});
}

// ---- Where it lies

Rect WorldRoomModelLogic::GlobalRect() const { return {transform().position().XY(), ModelBrief->WallSize()}; }

// Computed from whole cells in fixed point: with a WallCellSize of 2, a stage of 10 by 6 cells
// measures 20 by 12.
Fp2 WorldRoomModelLogic::SizeFp() const {
  return {Owner->WallCellSize * ModelBrief->WallCellW, Owner->WallCellSize * ModelBrief->WallCellH};
}

// Online, the rectangle comes from RootPos and the cell counts, so the float transform has no part
// in it.
RectFp WorldRoomModelLogic::GlobalRectFp() const {
  return PvpDefine::IsOnlineMode() ? RectFp(RootPos, SizeFp()) : PvpDefine::ToRectFp(GlobalRect());
}

bool WorldRoomModelLogic::CheckPlayerIn(Fp2 position) const {
  if (PvpDefine::IsOnlineMode()) {
    const Fp2 end = RootPos + SizeFp();
    return position.x >= RootPos.x && position.x <= end.x && position.y >= RootPos.y && position.y <= end.y;
  }
  const Vector2 place = PvpDefine::GetVec2Safe(position);
  const Rect room = GlobalRect();
  return place.x >= room.x && place.x <= room.xMax() && place.y >= room.y && place.y <= room.yMax();
}

// The larger of the gaps along the two axes, not the straight line, and 0 inside or on the edge.
// For a room from (0, 0) to (10, 6), the point (13, 8) has gaps of 3 and 2, so the distance is 3.
Fp WorldRoomModelLogic::GetPointDistance(Fp2 position) const {
  if (!PvpDefine::IsOnlineMode()) {
    const Vector2 place = PvpDefine::GetVec2Safe(position);
    const Rect room = GlobalRect();
    return Fp(std::max({0.0f, room.x - place.x, room.y - place.y, place.x - room.xMax(), place.y - room.yMax()}));
  }
  const Fp2 end = RootPos + SizeFp();
  return std::max({Fp(), RootPos.x - position.x, RootPos.y - position.y, position.x - end.x, position.y - end.y});
}

}  // namespace zarn
