/*
 * Shoots a player's fire bullets: roads, mines, rings, balls and the seeds that circle the hero.
 * Mines, rings and balls first ask TriggerChain::Fire for a chain, stop without one, and put it in
 * the bullet's ParamSet. Mines and seeds look up the player's standing bullets before they add new
 * ones, so the tags set here have to match those lookups. A ball can lead on to a flash of light,
 * which gets the same chain.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// One of the seeds that circle their hero, so far along its way.
void MakeSeed(const Ptr<PlayerObj>& player, Fp damage, Fp part) {
  const Fp loop = 1 + Fp::Point5, half = Fp::Point5 + Fp::Point2 + Fp::Point05;
  const Ptr<BulletObj> seed = Shoot(player, {800001, "huanraohuozhong", player->PositionFp(), {}, damage});
  if (!seed) return;
  seed->SetScale(1);
  // The action and the circle both start part of a loop in, so that the seeds stand apart: with
  // three of them the action starts at 0, 0.5 and 1, and the circle gets 0.75, 1.25 and 1.75.
  seed->ActionMgr->ChangeActionByParams({"huanraohuozhong", {}, loop * part});
  StartCircle(seed, loop, loop * part + half, {loop, Fp::Point2});
  // CreateHuoZhong finds the standing seeds by this tag.
  AddTag(seed, "huanraohuodan");
  ParamsOf(seed).Set("NoStageClear", 1);
}

}  // namespace

void ActorFuncUtils::CreateFireRoad(Ptr<PlayerObj> player, Fp2 pos, Fp dam) {
  FSP_TRACK(3513, pos, dam);
  // The caller has to make sure of passive 2441: v errors without it.
  const Fp duration = Trigger(player, 2441).v(2);
  const Ptr<BulletObj> road = Shoot(player, {800001, "fire_road", pos, {}, dam});
  AddTag(road, "fireroad");
  AddBuff(road, {"24411_end", duration, 0, player});
  // One longer than the buff above: 4 for a duration of 3.
  AddBuff(road, {"3003_zudang", duration + 1, 1, player});
}

void ActorFuncUtils::CreateDiLei(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Chain activatedTriggers, int32_t currentTrigger) {
  FSP_TRACK(3514, pos, dam, currentTrigger);
  constexpr int mostMines = 8;
  const Ref<TriggerChain> chain = TriggerChain::Fire(activatedTriggers, currentTrigger);
  if (!chain) return;
  const List<Ptr<BulletObj>> mines = OwnBullets(player, "firebullet", "dilei");
  // Counted before the new mine: with eight standing none goes, with nine one is sent to its dead
  // action.
  if (mines.Count() > mostMines) {
    Ptr<BulletObj> old = mines[0];  // the last that is older than the first
    for (const auto& mine : mines) {
      // Compared with the first mine, not with the pick so far: Times of 5, 9 and 7 leave the
      // third.
      if (mine->Time > mines[0]->Time) old = mine;
    }
    old->ActionMgr->ChangeAction("dilei_dead");
  }
  const Ptr<BulletObj> mine = Shoot(player, {800001, "dilei_fall", pos, {}, dam * (1 + Bonus(player, 2447))});
  if (!mine) return;
  AddTag(mine, "dilei");
  mine->SetScale(1);
  ParamsOf(mine).SetObj(TriggerChain::Key, chain);
}

void ActorFuncUtils::CreateHuoHuan(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Chain activatedTriggers, int32_t currentTrigger,
                                   Fp isDouble) {
  FSP_TRACK(3515, pos, dam, currentTrigger, isDouble);
  const Ref<TriggerChain> chain = TriggerChain::Fire(activatedTriggers, currentTrigger);
  if (!chain) return;
  // 1.75 before the passive: 0.2 from 2452 makes it 2.1.
  Fp scale = (1 + Fp::Point5 + Fp::Point2 + Fp::Point05) * (1 + Bonus(player, 2452, 1));
  std::string action = Trigger(player, 2453) ? "huohuan_s" : "huohuan";
  // A double ring drops the size of 2452 and the small action of 2453, but their damage bonuses
  // below still count.
  if (isDouble == Fp::One) {
    scale = 1;
    action = "huohuan_double";
  }
  const Fp bonus = Bonus(player, 2453) + Bonus(player, 2452);
  const Ptr<BulletObj> ring = Shoot(player, {800001, action, pos, {}, dam * (1 + bonus)});
  if (!ring) return;
  ring->SetScale(scale);
  ParamsOf(ring).SetObj(TriggerChain::Key, chain);
  ParamsOf(ring).Set("isDouble", isDouble);
}

void ActorFuncUtils::CreateHuoDan(Ptr<PlayerObj> player, Fp2 pos, Fp2 dir, Fp dam, Chain activatedTriggers,
                                  int32_t currentTrigger) {
  FSP_TRACK(3516, pos, dir, dam, currentTrigger);
  const Ref<TriggerChain> chain = TriggerChain::Fire(activatedTriggers, currentTrigger);
  if (!chain) return;
  const Fp bonus = Bonus(player, 2432) + Bonus(player, 2433) + Bonus(player, 2423, 1) + Bonus(player, 2422, 1);
  const std::string action = Trigger(player, 2432) ? "jinenghuodan_s" : "jinenghuodan";
  const Ptr<BulletObj> ball = Shoot(player, {800001, action, pos, dir, dam * (1 + bonus)});
  if (ball) ParamsOf(ball).SetObj(TriggerChain::Key, chain);

  // A flash follows, for each passive once in two seconds.
  const TriggerRef flash = Trigger(player, 3542);
  // The lock carries the id of the firing passive, so one passive's wait doesn't hold up another's
  // flash.
  const std::string lock = "3542_" + std::to_string(currentTrigger);
  if (!flash || currentTrigger == 24191 || player->ActionCountDown->GetCountDown(lock) > Fp::Zero) return;
  player->ActionCountDown->SetCountDown(lock, 2);
  // Damage 0 goes in, which CreateShanGuang replaces if the player has 3509.
  CreateShanGuang(player, pos, 0, flash.v(0), 1, chain, 35421);
}

void ActorFuncUtils::CreateHuoZhong(Ptr<PlayerObj> player, Fp damage, Fp num, Fp lifetime) {
  FSP_TRACK(3517, damage, num, lifetime);
  const BuffGrant mark{"24271", lifetime, 1, player};
  const List<Ptr<BulletObj>> seeds = OwnBullets(player, "firebullet", "huanraohuodan");
  // With more than num seeds standing there is just a fresh mark. Otherwise the old ones go and a
  // full set is made, so that the spacing is even again.
  if (Fp(seeds.Count()) > num) {
    AddBuff(player, mark);
    return;
  }
  for (const auto& seed : seeds) seed->OnActionChangeToDestroy();
  for (int i = 0; Fp(i) < num; ++i) {
    // num is an Fp, so the division keeps the fraction; with num 0 the loop doesn't run and
    // nothing is divided.
    MakeSeed(player, damage, i / num);
    AddBuff(player, mark);
  }
}

}  // namespace zarn
