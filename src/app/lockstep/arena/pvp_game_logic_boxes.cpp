// What one fights for: bosses, which come at their time, treasure, and what players drop.
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_obj.h"
#include "app/lockstep/arena/pvp_game_logic.h"
#include "app/lockstep/driver/actor_manager.h"
#include "framework/data/data_binding.h"
#include "framework/locale/localization_manager.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

namespace {

const Fp2 outside{9999, 8888};
constexpr int32_t warningSeconds = 30, treasureEvent = 1, bossEvent = 2, timedTreasure = 3;
constexpr int32_t combinedBox = 7001, boxesInRow = 4;

Localization::LocalizationManager& Texts() { return *Localization::LocalizationManager::Instance(); }

bool IsFree(Fp2 place) {
  // The box is lifted by a little more than one unit, so the ground on which the place lies is not
  // taken for an obstacle.
  const Fp2 above(place.x, place.y + Fp::Point1 + Fp::One);
  return !PhysicsUtility::OverlapBox(above, {2, 1}, 0, LayerHelper::LayerMaskEx::Solid);
}

}  // namespace

// ---- Bosses

void PvpGameLogic::AddOneBoss(Ptr<PlayerObj> obj, Fp2 pos, int32_t time) {
  // The boss exists from now on, but inactive and far outside; UpdateBossLogic brings it to pos
  // once the fight has lasted time seconds.
  FSP_TRACK(585, pos, time);
  if (!obj) return;
  obj->SetRenderActiveLock(true);
  const auto boss = MakeRef<BossInfo>();
  boss->obj = obj;
  boss->bornPos = pos;
  boss->bornTime = time;
  bossList.push_back(boss);
  obj->SetLogicActive(false, true);
  obj->SetPositionFp(outside);
  obj->BehitBoxMgr->RefreshHitBoxs();  // or blows would fell it where it stood
}

void PvpGameLogic::UpdateBossLogic(Fp) {
  FSP_TRACK(586);
  const Fp now = BattleBase::Cur->FightTimeFp;
  for (int32_t i = 0; i < bossList.Count(); ++i) {
    BossInfo& boss = *bossList[static_cast<size_t>(i)];
    if (boss.state != 0) continue;
    // The warning is given once per boss, by its index in bossList, so entries must keep their
    // places. One due at 100 is announced from 70 on, one due at 20 at once.
    if (boss.bornTime - now <= Fp(warningSeconds) && m_notifiedBossInfoIds.insert(i).second) {
      PvpDefine::ShowOneLineTip(Texts().GetStringFormat("PvpFunciton_MapRefreshBoss", {warningSeconds}));
    }
    if (now < boss.bornTime) continue;
    boss.state = 1;
    // A dead boss has no obj, yet its entry goes to state 1 too and is then passed over.
    if (boss.obj) {
      boss.obj->SetLogicActive(true, true);
      boss.obj->SetPositionFp(boss.bornPos);
    }
    PvpDefine::ShowPVPEvent(bossEvent, Texts().GetString("PvpFunciton_BossRefresh"));
  }
}

// ---- Treasure

Ptr<PlayerObj> PvpGameLogic::CreateTreasure(int32_t id, Fp2 pos, int32_t time) {
  FSP_TRACK(587, id, pos, time);
  const Ptr<PlayerObj> box = BattleUtils::SpawnMonster(id, pos, 1, 0, {}, {}, {}, "", "", true);
  // With time 0 the box comes without a message and without the tag, so OnMonsterDeath does not
  // count it among the timed ones.
  if (!box || time == 0) return box;
  box->PVPTreasureBox = timedTreasure;
  PvpDefine::ShowPVPEvent(treasureEvent, Texts().GetString("PvpFunciton_TreasureRefresh"));
  return box;
}

// Whoever opens a box of items has them.
void PvpGameLogic::DropItemToKiller(Ptr<PlayerObj> deader, Ptr<PlayerObj> killerPl) {
  FSP_TRACK(588, deader->bePickId, deader->bePickCount);
  if (deader->bePickId < 1 || deader->bePickCount < 1) return;
  killerPl->AddDropToAccumulated(deader->bePickId, deader->bePickCount, deader->bePickContentId, deader->UniqueId);
  // The item itself is given even while reconnecting; just the list of boxes and its event are
  // left out then.
  if (PvpDefine::IsPVPReconnect()) return;
  List<Ref<DropBoxInfo>>& boxes = BattleBase::Cur->DropBoxList;
  const auto opened = std::ranges::find(boxes, deader->UniqueId, [](const Ref<DropBoxInfo>& box) { return box->uid; });
  if (opened == boxes.end()) return;
  boxes.erase(opened);
  Moxa::Core::DataBinding::TriggerEvent("RefreshPvpDropList", {0});
}

// ---- Boxes that players drop. They lie in rows of four around the player.

void PvpGameLogic::DropBoxes(PlayerObj& hero, const List<Ref<DropBoxInfo>>& boxes) { DropBox(&hero, nullptr, boxes, false); }

void PvpGameLogic::DropBox(Ptr<PlayerObj> player, Ptr<PlayerObj> killer, const List<Ref<DropBoxInfo>>& boxList,
                           bool combine) {
  FSP_TRACK(589, boxList.Count(), combine);
  if (boxList.empty()) return;
  const int32_t count = boxList.Count();
  for (int32_t i = 0; i < count; ++i) {
    const Ref<DropBoxInfo>& box = boxList[static_cast<size_t>(i)];
    // Combined boxes are still queued one by one, but hidden; the box of id 7001 that follows
    // holds them all and bears the player's name if his actor is known.
    box->hide = combine;
    DropBoxImpl(player, killer, box, count, i);
  }
  if (!combine) return;
  const auto all = MakeRef<DropBoxInfo>();
  all->id = combinedBox;
  all->count = 1;
  all->list = boxList;
  const auto actors = PVP::ActorManager::Instance();
  if (const Ptr<ActorPVP> actor = actors ? actors->GetActorByUID(player->UniqueId) : nullptr) all->dropName = actor->m_name;
  DropBoxImpl(player, killer, all, 1, 0);
}

void PvpGameLogic::DropBoxImpl(Ptr<PlayerObj> player, Ptr<PlayerObj> killer, Ref<DropBoxInfo> info, int32_t total,
                               int32_t index) {
  FSP_TRACK(590, total, index);
  const Fp2 center = player->PositionFp();
  // Places are 0.6 apart. Of six boxes, the first four lie at -0.9, -0.3, 0.3 and 0.9 from the
  // center and the other two, in the second row, at -0.7 and -0.1, at the same height.
  const Fp width = Fp(std::min(total, boxesInRow) - 1) * Fp::Point3;
  const Fp2 place(center.x - width + Fp(index / boxesInRow) * Fp::Point2 + Fp(index % boxesInRow) * (Fp::Point3 * 2),
                  center.y);
  info->pos = center;
  // A blocked place falls back to the center, and a blocked center to the killer if there is one.
  // A hidden box stays at the center.
  if (!info->hide) {
    if (IsFree(place)) info->pos = place;
    else if (killer && !IsFree(center)) info->pos = killer->PositionFp();
  }
  dropBoxInfoList.push_back(info);
}

Ptr<Object> PvpGameLogic::CreateDropBox(Ref<DropBoxInfo> info) {
  FSP_TRACK(591, info->id, info->count, info->pos, info->equip, info->contentId, info->hide, info->uid);
  return {};
}

void PvpGameLogic::UpdateDropBoxLogic(Fp) {
  FSP_TRACK(592);
  // The queue is emptied before the loop, so whatever is queued meanwhile waits for the next step.
  for (const Ref<DropBoxInfo>& box : List<Ref<DropBoxInfo>>(std::exchange(dropBoxInfoList, {}))) CreateDropBox(box);
  itemBoxInfoList.clear();
}

void PvpGameLogic::PlayerDropBox(Ptr<PlayerObj>, Ptr<PlayerObj>) { FSP_TRACK(593); }

}  // namespace zarn
