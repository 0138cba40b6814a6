/*
 * Shoots a player's light bullets: flashes, spears, arrays and waves. Flashes and spears run on a
 * trigger chain, and a flash can lead on to spears with the same chain. An array's life is its
 * buff 35261_end: a flash grants that buff again to prolong the arrays nearby, and a new array
 * ends the older ones through it.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// The arrays of light on the player's side, so near. Each lasts as long as its buff.
List<Ptr<Buff>> LightArrays(const Ptr<PlayerObj>& player, Fp reach) {
  List<Ptr<Buff>> lives;
  const Scan nearby{Box(reach, reach), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  for (const auto& bullet : ScanBullets(player, nearby)) {
    // Other bullets drop out by the name of their action. An array without its end buff drops out
    // below, since the callers work on the buff.
    if (bullet->ActionMgr->CurrentActionName() != "guangzhen_mingzhong") continue;
    if (const Ptr<Buff> life = FindBuff(bullet, "35261_end")) lives.push_back(life);
  }
  return lives;
}

void ExtendLightArrays(const Ptr<PlayerObj>& player) {
  const TriggerRef longer = Trigger(player, 3546);
  if (!longer || !FindBuff(player, "35261_dam")) return;
  for (const auto& life : LightArrays(player, 2)) {
    // What is left counts: 3 remaining and a v0 of 1 give 4, for the array and the player alike.
    const Fp duration = longer.v(0) + life->TimeRemain();
    AddBuff(life->Actor, {"35261_end", duration, 1, player});
    AddBuff(player, {"3023_11", duration, 1, player});
  }
}

}  // namespace

bool ActorFuncUtils::CreateShanGuang(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp blinding_time, int32_t isDouble,
                                     Chain activatedTriggers, int32_t currentTrigger) {
  FSP_TRACK(3526, pos, dam, blinding_time, isDouble, currentTrigger);
  const Ref<TriggerChain> chain = TriggerChain::Fire(activatedTriggers, currentTrigger);
  if (!chain) return false;
  // 3509 replaces the damage that was passed in.
  if (const TriggerRef own = Trigger(player, 3509)) dam = own.v(0);
  Fp scale = 1 + Bonus(player, 3518);
  ExtendLightArrays(player);
  if (isDouble == 1) scale = scale * (1 + Fp::Point5);
  const Ptr<BulletObj> flash = Shoot(player, {800004, "shanguang_dash", pos, {}, dam});
  if (flash) {
    flash->SetScale(scale);
    ParamsOf(flash).SetObj(TriggerChain::Key, chain);
  }
  constexpr int32_t spearTrigger = 35451;
  // A chain that has 35451 already gets no further spear. The spear doesn't depend on the flash
  // having been shot.
  if (const TriggerRef spear = Trigger(player, 3545); spear && !chain->Has(spearTrigger)) {
    // CreateGuangQiang starts 8 above this place, so 8 behind makes its first spear, at half a
    // right angle, head for pos.
    const Fp behind = player->DirFp() > Fp::Zero ? -8 : 8;
    CreateGuangQiang(player, {pos.x + behind, pos.y}, spear.v(0), 1, chain, spearTrigger, 0);
  }
  if (flash) ParamsOf(flash).Set("blinding_time", blinding_time);
  return true;
}

void ActorFuncUtils::CreateGuangQiang(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp n, Chain activatedTriggers,
                                      int32_t currentTrigger, Fp isDouble) {
  FSP_TRACK(3527, pos, dam, n, currentTrigger, isDouble);
  const Ref<TriggerChain> chain = TriggerChain::Fire(activatedTriggers, currentTrigger);
  if (!chain) return;
  const TriggerRef more = Trigger(player, 3505), heavy = Trigger(player, 3517);
  if (more && isDouble != Fp::One) n += more.n(1);
  const Fp bonus = Bonus(player, 3505) + Bonus(player, 3507) + Bonus(player, 3517);
  const Fp scale = 1 + Bonus(player, 3517, 1), damage = dam * (1 + bonus);

  // From above, spread between half a right angle and the vertical.
  const Fp step = -45 / n;
  for (int i = 0; Fp(i) < n; ++i) {
    const Fp2 way = ActorUtil::Angle2DeltaPos(-45 + i * step);
    const Ptr<BulletObj> spear =
        Shoot(player, {800004, "shengqiang", {pos.x, pos.y + 8}, {way.x * player->DirFp(), way.y}, damage});
    if (!spear) continue;
    spear->SetScale(scale);
    ParamsOf(spear).SetObj(TriggerChain::Key, chain);
    if (heavy) AddBuff(spear, {"2303", 5, 7, player});
  }
}

void ActorFuncUtils::CreateGuangZhen(Ptr<PlayerTriggerNode> trg, Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur) {
  FSP_TRACK(3528, pos, dam, dur);
  // Has to come before the shot, or the new array could be found nearby and ended with the rest.
  for (const auto& life : LightArrays(player, 20)) EndSoon(life);
  const TriggerRef large = Trigger(player, 3513), strong = Trigger(player, 3539);
  const Fp bonus = Bonus(player, 3515) + Bonus(player, 3539);
  const Ptr<BulletObj> array = Shoot(player, {800004, "guangzhen_mingzhong", pos, {}, dam * (1 + bonus)});
  if (array) {
    AddBuff(array, {"35261_end", dur, 1, player});
    array->SetScale(1 + Bonus(player, 3513));
    if (strong) AddBuff(array, {large ? "35391_big" : "35391", dur, 1, player});
  }
  // A v5 of 0.5 gives 100 / 25 - 0.1, which is 3.9. trg isn't used before this, so it must be
  // there when the player has 3526.
  if (const TriggerRef charge = Trigger(player, 3526)) trg->SetCD(dur, 100 / (50 * charge.v(5)) - Fp::Point1);
}

bool ActorFuncUtils::CreateGuangBo(Ptr<PlayerObj> player, Fp2 pos, Fp dir_x, Fp dir_y, Fp dam, Fp max,
                                   std::optional<Fp> nodamR) {
  FSP_TRACK(3529, pos, dir_x, dir_y, dam, max);
  Fp bonus = Bonus(player, 3535) + Bonus(player, 3528) + Bonus(player, 3529) + Bonus(player, 3536, 2);
  if (nodamR == Fp::One) bonus = 0;  // the damage holds it already
  const Ptr<BulletObj> wave = Shoot(player, {800004, "chargeLight", pos, {dir_x, dir_y}, dam * (1 + bonus)});
  if (!wave) return true;
  // 1.5 before the passive: 0.2 from 3528 makes it 1.8. This holds even when nodamR has dropped
  // the damage bonus.
  wave->SetScale((1 + Fp::Point5) * (1 + Bonus(player, 3528, 1)));
  if (max == Fp::One) AddTag(wave, "max_stack");
  return true;
}

}  // namespace zarn
