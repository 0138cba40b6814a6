/*
 * Brings the monsters of a map to life when the view reaches them and takes them away when they
 * are left behind. DMMonsterDataMgr finds their data in a grid and hands it to the owner;
 * DMMonsterController spawns from such data at once or queues it. UniqueId ties a living monster
 * to its data and keeps it from being made twice. Skeletal monsters may be limited in number and
 * then wait in a queue, from which UpdateSecond takes them as places become free.
 */
#include "app/level/dynamic_map/dm_monsters.h"

#include <algorithm>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/level/dynamic_map/dynamic_map_mgr.h"
#include "config/xlsx_fixed_point/monster_config.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

void Remove(ActorBase& actor) {
  if (const auto effects = actor.EffectMgr()) effects->StopAll(true);
  actor.DeactivateOnDeadEnd();
}

void RemoveWithBullets(PlayerObj& monster) {
  const List<Ptr<BulletObj>> bullets = BattleBase::Cur->BulletMgr->GetBulletsByCasterAndActionGroupAndTag(&monster, "", "");
  for (const Ptr<BulletObj>& bullet : bullets) {
    if (bullet) Remove(*bullet);
  }
  Remove(monster);
}

bool MayBeRemoved(const PlayerObj& player) {
  // Those without HP, on the player's side or tagged NoDynamicDelete stay, even out of view.
  return player.IsMonster() && !player.Attr->IsHPZero() && player.Faction != static_cast<int32_t>(ActorFaction::Player) &&
         !player.TagMgr->HasTag("NoDynamicDelete");
}

bool IsSkeletal(const PlayerObj& player) {
  const Ptr<ActionLogicGroup> group = player.ActionMgr->ActionGroup();
  return group && group->IsSkelda();
}

}  // namespace

// ---- Where they stand

void DMMonsterDataMgr::Init(Ptr<DynamicMapMgr> owner, const List<Ref<DMMonsterData>>& monsters) {
  m_owner = owner;
  // An empty list still sets up the grid, which throws away the cells of an earlier map.
  if (monsters.empty()) return m_blockedIndexer.Init(0, 0, SUB_BLOCK_SIZE, SUB_BLOCK_SIZE, SUB_BLOCK_SIZE, SUB_BLOCK_SIZE);
  int32_t minX = INT32_MAX, minY = INT32_MAX, maxX = INT32_MIN, maxY = INT32_MIN;
  for (const Ref<DMMonsterData>& monster : monsters) {
    const int32_t x = RoundHalfEven(monster->Pos.x), y = RoundHalfEven(monster->Pos.y);
    minX = std::min(minX, x);
    maxX = std::max(maxX, x);
    minY = std::min(minY, y);
    maxY = std::max(maxY, y);
  }
  m_blockedIndexer.Init(minX, minY, maxX - minX + 1, maxY - minY + 1, SUB_BLOCK_SIZE, SUB_BLOCK_SIZE);
  for (const Ref<DMMonsterData>& monster : monsters) m_blockedIndexer.AddObject(monster);
}

void DMMonsterDataMgr::UpdateViewPort(Rect view) {
  constexpr float less = DMDefine::MonsterSpawnByViewportShrinkDist;
  // Data is looked for in less than the view, while DMMonsterController removes monsters outside
  // the whole of it. If the distance were 2 and the view 0 to 20, data at 1 would not be found
  // yet, but a living monster that walks from 3 to 1 would stay.
  const Rect inner(view.x + less, view.y + less, view.width - 2 * less, view.height - 2 * less);
  // A copy, as another search during the callbacks would overwrite the grid's own list.
  const List<Ptr<IDMObject>> found = m_blockedIndexer.FindObjectsInRange(inner);
  for (const Ptr<IDMObject>& object : found) {
    if (m_owner) m_owner->OnMonsterEnterView(Cast<DMMonsterData>(object));
  }
}

// ---- Their life

void DMMonsterController::Init(Ptr<DynamicMapMgr> owner) {
  // An owner means the listener is there already, so a second Init doesn't add it twice; Release
  // clears both.
  if (!m_owner) BattleListener::PlayerDie.Add({this, &DMMonsterController::OnPlayerDie});
  m_owner = owner;
}

void DMMonsterController::Release() {
  BattleListener::PlayerDie.Remove({this, &DMMonsterController::OnPlayerDie});
  ResetAndClearQueue();
  m_owner = nullptr;
}

void DMMonsterController::OnPlayerDie(Ptr<PlayerObj> dead, Ptr<PlayerObj>) {
  if (dead && dead->IsMonster()) KilledMonsterIds.insert(dead->UniqueId);
}

void DMMonsterController::ResetAndClearQueue() {
  KilledMonsterIds.clear();
  m_queuedDMSkeldaMonsterData.clear();
}

void DMMonsterController::DynamicMapSpawnMonster(Ptr<DMMonsterData> monster) {
  FSP_TRACK(616, monster->UniqueId);
  if (PvpDefine::IsOnlineMode() || !BattleBase::Cur) return;
  if (BattleBase::Cur->PlayerObjMgr->FindByUniqueId(monster->UniqueId)) return;
  const auto isSame = [&](const Ref<DMMonsterData>& queued) { return queued->UniqueId == monster->UniqueId; };
  if (std::ranges::any_of(m_queuedDMSkeldaMonsterData, isSame)) return;
  // Below 0 there is no limit, and nothing is looked up. At 0 skeletal monsters other than traps
  // are queued but never made.
  if (SkeldaMonsterMaxCount < 0) return spawnOneMonster(*monster);

  const auto row = XlsxFixedPoint::Xlsx::MonsterConfigFixedPoint().Get(monster->MonsterID, XlsxReader::ErrType::Error);
  Ptr<ActionLogicGroup> group;
  if (!row || !ActionLogicGroup::TryGet(row->LogicRes(), group)) return;
  // Traps spawn at once, and those with the tag aren't counted in UpdateSecond either.
  const bool isTrap = row->ExtParams().find("Trap") != std::string::npos;
  if (group->IsSkelda() && !isTrap) m_queuedDMSkeldaMonsterData.push_back(Ref(monster));
  else spawnOneMonster(*monster);
}

void DMMonsterController::spawnOneMonster(const DMMonsterData& data) {
  FSP_TRACK(617, data.UniqueId, data.MonsterID);
  const Ptr<PlayerObj> monster = BattleUtils::SpawnMonster(data.MonsterID, PvpDefine::GetFp2Safe(data.Pos), data.Dir, 0,
                                                           nullptr, nullptr, nullptr, data.BornAct, data.AI, false);
  if (!monster) return;
  // Replaces the id from the spawn, so that FindByUniqueId finds this monster when its data is
  // asked for again.
  monster->UniqueId = data.UniqueId;
  monster->ChangeFaction(static_cast<int32_t>(data.Faction));
  for (const BuffAddConfig& buff : data.Buffs) monster->BuffMgr->AddBuff(BuffStartParam(buff));
  if (!data.Tag.empty()) {
    for (const std::string_view tag : Split(data.Tag, ",")) monster->TagMgr->AppendTag(std::string(tag));
  }
  if (data.TypeForSpecialMode != BattlePlayerObjTypeForSpecialMode::None) {
    monster->ExtParams->Set("TypeForSpecialMode", static_cast<int32_t>(data.TypeForSpecialMode));
    if (!data.IdForSpecialMode.empty()) monster->ExtParams->Set("IdForSpecialMode", data.IdForSpecialMode);
  }
  // Comes last, so listeners meet the monster with its id, faction, buffs and tags in place.
  BattleBase::Cur->NotifyPlayerSpawn(monster);
}

void DMMonsterController::UpdateViewPort(Rect view) {
  FSP_TRACK(618);
  if (!BattleBase::Cur) return;
  // A copy, since removing monsters may change the manager's list.
  const List<Ref<ActorBase>> actors = BattleBase::Cur->PlayerObjMgr->ActorList;
  for (const Ref<ActorBase>& actor : actors) {
    const Ptr<PlayerObj> player = actor->AsPlayer();
    if (player && MayBeRemoved(*player) && !view.Contains(player->Position())) RemoveWithBullets(*player);
  }
  // The queue is judged by where the data lies, living monsters by where they are now. What is
  // dropped here can be queued again later.
  std::erase_if(m_queuedDMSkeldaMonsterData, [&](const Ref<DMMonsterData>& queued) { return !view.Contains(queued->Pos); });
}

void DMMonsterController::UpdateSecond() {
  if (m_queuedDMSkeldaMonsterData.empty()) return;
  int32_t free = SkeldaMonsterMaxCount;
  for (const Ref<ActorBase>& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
    const Ptr<PlayerObj> player = actor->AsPlayer();
    if (player && player->IsMonster() && IsSkeletal(*player) && !player->TagMgr->HasTag("Trap")) --free;
  }
  // With a limit of 5 and 3 counted above, 2 of 4 queued monsters are made, the oldest first, and
  // 2 wait for the next call. More than the limit bring the number below 0, and none is made.
  for (; free > 0 && !m_queuedDMSkeldaMonsterData.empty(); --free) {
    const Ref<DMMonsterData> monster = m_queuedDMSkeldaMonsterData.front();
    m_queuedDMSkeldaMonsterData.RemoveAt(0);
    spawnOneMonster(*monster);
  }
}

}  // namespace zarn
