/*
 * Shoots the thunder bullets of a player and works out their numbers: pulses, a jumping chain,
 * bolts, a cloud and totems, besides one direct hit at a chain's end. The functions share one
 * pattern: trace the arguments, add the player's passives to damage, size or time, then shoot and
 * dress the bullet. Tags, buffs and parameters go on after the shot, because they belong to the
 * new bullet. No state is kept here; what must outlast a call is stored on the bullet or the
 * player.
 */
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr Fp2 right{1, 0};

Ptr<BulletObj> MakePulse(const Ptr<PlayerObj>& player, Fp2 pos, Fp damage, Fp scale, Fp isDouble, const char* hero) {
  const std::string action = Trigger(player, 2132) ? "kill_elecboom_s" : "kill_elecboom";
  const Ptr<BulletObj> pulse = Shoot(player, {800002, action + hero, pos, right, damage});
  // Enlarges the picture of a double pulse by 0.35 and leaves its damage alone: a scale of 1.2
  // becomes 1.62.
  if (isDouble == Fp::One) scale = scale * (1 + Fp::Point3 + Fp::Point05);
  if (pulse) pulse->SetScale(scale);
  return pulse;
}

}  // namespace

bool ActorFuncUtils::CreateMaiChong(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Ptr<ActorBase>, int32_t dead, Fp isDouble,
                                    const std::string& tag) {
  FSP_TRACK(3558, pos, dam, dead, isDouble);
  // Both bonuses are summed before they multiply, so 0.2 and 0.1 give 1.3 times the damage, not
  // 1.32.
  const Fp bonus = Bonus(player, 2152, 1) + Bonus(player, 2144, 1);
  const Ptr<BulletObj> pulse = MakePulse(player, pos, dam * (1 + bonus), 1 + Bonus(player, 2144), isDouble, "");
  if (!tag.empty()) AddTag(pulse, tag);
  return true;
}

bool ActorFuncUtils::CreateMaiChong_rc(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Ptr<ActorBase>, int32_t dead, Fp isDouble) {
  FSP_TRACK(3559, pos, dam, dead, isDouble);
  // Here passive 2144 still enlarges the pulse but adds nothing to its damage, unlike in
  // CreateMaiChong.
  MakePulse(player, pos, dam * (1 + Bonus(player, 2152, 1)), 1 + Bonus(player, 2144), isDouble, "_rc");
  return true;
}

void ActorFuncUtils::CreateShandianlian(Ptr<PlayerObj> player, Fp2 pos, Ptr<ActorBase> targ, Fp jumps, Fp dam) {
  FSP_TRACK(3560, pos, jumps, dam);
  // The flat additions come first, so the bonuses further down multiply the added damage as well.
  if (const TriggerRef longer = Trigger(player, 2110)) {
    jumps += longer.n(2);
    dam += longer.v(3);
  }
  const Ptr<BulletObj> chain = Shoot(player, {800002, "shandianlian", pos, right});
  if (!chain) return;
  ParamSet& params = ParamsOf(chain);
  // The chain is shot without a damage of its own; jumps and damage travel as parameters under
  // exactly these two keys.
  params.Set("Jumps", jumps);
  params.Set("dam", dam * (1 + (Bonus(player, 2120) + Bonus(player, 2151, 2))));
  chain->TargetMgr->SetTarget(targ);
}

void ActorFuncUtils::ShandianlianGuozai(Ptr<PlayerObj> player, Ptr<ActorBase> actor, Ptr<ActorBase> target, Fp dam,
                                        Fp Remaining_times) {
  FSP_TRACK(3561, dam, Remaining_times);
  const TriggerRef overload = Trigger(player, 2155);
  if (!overload) return;
  // The bonus of 2120 raises the fixed part alone. With v(0) 50, a bonus of 0.2, dam 100, v(1) 0.1
  // and 3 times remaining, the hit is 60 + 30 = 90.
  const Fp damage = overload.v(0) * (1 + Bonus(player, 2120)) + dam * (overload.v(1) * Remaining_times);
  // Read before the hit, so that the effect appears where the target stood even if the hit moves
  // or ends it.
  const Fp2 place = target->PositionFp();
  BattleUtils::ForceHit(actor->RootCaster(), target, "thunder_lastchain", 800002, "shandianlian", damage, "");
  SceneEffect("Benediction/Lightning/benediction_lightning_003", place);
  actor->PlayAudio("sfx_benediction_lightning_hit_b");
}

void ActorFuncUtils::CreateLuolei(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Chain activatedTriggers, int32_t currentTrigger,
                                  bool iswarning, int32_t iscounterattack) {
  FSP_TRACK(3562, pos, dam, currentTrigger, iswarning, iscounterattack);
  // Without a chain nothing is shot, so this comes before the passives are looked at. The same
  // chain is later stored on the bolt.
  const Ref<TriggerChain> chain = TriggerChain::Fire(activatedTriggers, currentTrigger);
  if (!chain) return;
  const Fp scale = 1 + Bonus(player, 2122);
  Fp bonus = Bonus(player, 2122, 1) + Bonus(player, 2140);
  Scan nearby{Box(16, 8), ActorTargetSort::Random};
  if (const TriggerRef drawn = Trigger(player, 2134)) {
    // A copy, because the filter for "elec" must not reach the search for weak enemies below.
    Scan shocked = nearby;
    shocked.filter.ReqBuffTag = "elec";
    if (const Ptr<ActorBase> enemy = ScanOne(player, shocked)) {
      bonus += drawn.v(0);
      pos = OnGround(enemy->PositionFp());
    }
  }
  // Runs after 2134 and may overrule its place, while the damage gained from 2134 stays. The first
  // enemy in random order whose health ratio is at or below v(0) is taken.
  if (const TriggerRef weak = Trigger(player, 2163)) {
    for (const auto& enemy : ScanAll(player, nearby)) {
      if (!enemy || enemy->Attr->HPR() > weak.v(0)) continue;
      pos = OnGround(enemy->PositionFp());
      break;
    }
  }
  bonus += Bonus(player, 2153, 1);
  const char* action = iswarning ? "lei6_dash_warning" : "lei6";
  const Ptr<BulletObj> bolt = Shoot(player, {800002, action, pos, right, dam * (1 + bonus)});
  if (!bolt) return;
  bolt->SetScale(scale);
  ParamsOf(bolt).SetObj(TriggerChain::Key, chain);
  ParamsOf(bolt).Set("iscounterattack", iscounterattack);
}

void ActorFuncUtils::CreateLeiYun(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur) {
  FSP_TRACK(3563, pos, dam, dur);
  const Ptr<BulletObj> cloud = Shoot(player, {800002, "leiyun", pos, right, dam});
  if (!cloud) return;
  // Added before dur may change below, so this buff keeps the time the caller asked for.
  AddBuff(cloud, {"21541", dur, dam, player});
  cloud->SetScale(1);
  if (const TriggerRef fire = Trigger(player, 2466)) {
    Fp times = 2 * fire.v(1);
    if (const TriggerRef more = Trigger(player, 2422)) times += more.n(0);
    if (Trigger(player, 2433)) AddBuff(player, {"24331", 10, 1, player});
    // Replaces dur for the rest of the function, hail included. With fire.v(1) 3 and more.n(0) 4,
    // times is 10 and dur becomes 3.
    dur = 1 + Fp::Point2 * times;
    AddBuff(cloud, {"24661", dur, fire.v(0), player});
  }
  if (const TriggerRef hail = Trigger(player, 2180)) {
    AddBuff(cloud, {"22681", dur, hail.v(0), player});
    ParamsOf(cloud).Set("createdByLY", 1);
    AddTag(cloud, "BingBaoStorm");
  }
}

void ActorFuncUtils::CreateShandianTuteng(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur, Fp scale, int32_t count) {
  FSP_TRACK(3564, pos, dam, dur, scale, count);
  constexpr int mostTotems = 6;
  const Ptr<BulletObj> totem = Shoot(player, {8000021, "born", pos, right, dam});
  if (!totem) return;
  totem->SetScale(scale);
  AddBuff(totem, {"delay_destroy_self_totem", dur});
  AddTag(totem, "totem");
  // Comes after the new totem is tagged, since the totems are gathered by that tag.
  const Ptr<BulletObj> ended = EndOldest(OwnBullets(player, "totem"), mostTotems);
  if (const Ptr<ActorBase> companion = Kept(ended, "behit_totem")) {
    // The link is cut before the companion is destroyed, so nothing set off by its end can find it
    // through the old totem.
    Keep(ended, "behit_totem", nullptr);
    companion->OnActionChangeToDestroy();
  }
}

}  // namespace zarn
