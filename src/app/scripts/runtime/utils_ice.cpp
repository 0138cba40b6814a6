/*
 * Shoots ice bullets and looks after the ice blade. The blade is kept under "IceBlade" and holds
 * its charges in its own ParamSet as iceBladeStack, which CreateOrUpdateXuanBingJian hands from
 * one blade to the next and SharpenIceBlade raises. The storm, crystal and spike methods hold on
 * to nothing: they shoot, set up the bullet and are done.
 */
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void ActorFuncUtils::CreateBingBaoStorm(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur) {
  FSP_TRACK(3522, pos, dam, dur);
  const Ptr<BulletObj> storm = Shoot(player, {800003, "ice_storm", pos, {}, dam});
  AddBuff(storm, {"22681", dur, dam, player});
  AddTag(storm, "BingBaoStorm");
}

void ActorFuncUtils::CreateBingBaoCrystal(Ptr<ActorBase> caster, Fp2 position, Fp damScale, Fp scale, Fp2 direction,
                                          const std::string& action) {
  FSP_TRACK(3523, position, damScale, scale, direction);
  const Ptr<BulletObj> crystal = Shoot(caster, {800003, action, position, direction, damScale});
  if (!crystal) return;
  crystal->SetScale(scale);
  AddTag(crystal, "bingbao");
  ParamsOf(crystal).Set("NoStageClear", 1);
}

// The blade hovers beside its hero. A new one takes over the charges of the last.
void ActorFuncUtils::CreateOrUpdateXuanBingJian(Ptr<PlayerObj> player) {
  FSP_TRACK(3524);
  constexpr int firstCharges = 70;
  const Ptr<BulletObj> old = Cast<BulletObj>(Kept(player, "IceBlade"));
  // Read before Keep puts the new blade under the same key. An old blade that is no longer active
  // still gives up its charges.
  const int charges = old ? ParamsOf(old).GetI("iceBladeStack") : firstCharges;
  // There is no base: 0.5 and 0.2 from two of the passives make 0.7, and without the four it is 0.
  const Fp damage = Bonus(player, 2274) + Bonus(player, 2278) + Bonus(player, 2279) + Bonus(player, 2280);
  const Fp scale = 1 + Bonus(player, 2280, 1);
  // A blade still active is changed in place and keeps its charges.
  if (old && old->ActiveState == ActorActivity::Active) {
    old->SetScale(scale);
    old->DamageScale = damage;
    return;
  }
  const Fp2 beside = Center(player) + Fp2{-1, Fp::Point5};
  const Ptr<BulletObj> blade = Shoot(player, {800003, "iceblade", beside, {}, damage});
  // A failed shot leaves the old blade kept, so its charges aren't lost.
  if (!blade) return;
  Keep(player, "IceBlade", blade);
  blade->SetScale(scale);
  ParamsOf(blade).Set("iceBladeStack", charges);
  blade->TargetMgr->SetTarget(player);
  ParamsOf(blade).Set("NoStageClear", 1);
}

void ActorFuncUtils::CreateBingzhui(Ptr<PlayerObj> player, Fp2 pos, Fp dam, std::optional<Fp> scale, int32_t fromTrg) {
  FSP_TRACK(3525, pos, dam, fromTrg);
  const TriggerRef small = Trigger(player, 2218);
  const Ptr<BulletObj> spike = Shoot(
      player, {800003, small ? "ground_thorn_s" : "ground_thorn", pos, {}, dam * (1 + (small ? small.v(0) : Fp::Zero))});
  if (!spike) return;
  spike->SetScale(scale.value_or(1));
  // Left unset for 0 or less.
  if (fromTrg > 0) ParamsOf(spike).Set("fromTrg", fromTrg);
}

void SharpenIceBlade(const Ptr<ActorBase>& blade, int by, Fp2 from, Fp size) {
  ParamSet& params = ParamsOf(blade);
  // Adds to what is there: 70 charges and a by of 5 make 75. ChargeIceBlade makes sure of the
  // blade before it calls.
  params.Set("iceBladeStack", params.GetI("iceBladeStack") + by);
  PlayEffectTowards(
      blade, "Common/buff_643_3_a",
      {.at = from, .scale = {size, size}, .layer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidEffectBack)});
}

}  // namespace zarn
