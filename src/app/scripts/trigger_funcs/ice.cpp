/*
 * Registers handlers that slow enemies, deal extra ice damage, drop spikes and storms, set up a
 * turret and feed the ice blade. AddIce runs four registering functions, one for each theme. Much
 * of the code is tied together by buff 2102: its stacks decide when a target bursts, and
 * CountFrozen counts the enemies that carry it. The blade is one bullet kept for the player under
 * "IceBlade"; handlers fetch it with BladeOf, create it when it isn't live, and sharpen it
 * otherwise.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {
namespace {

Scan Nearby(ActorTargetSort sort = ActorTargetSort::Default) { return {Box(16, 8), sort}; }

// ---- Cold hits harder

// So much of the hit's own damage again, as ice.
void DealIce(const TriggerCall& c, Fp share) {
  // The hit must carry a DamageDetail, as it is read without a test. A base of 100, a skill
  // multiplier of 1.5, a share of 0.2 and a ratio of 1 deal 100 * 1.5 * 0.2 * 1 = 30. Without an
  // attacker there is nobody to take an element ratio from, so it is 1.
  const ActorHitResultDamageDetail& detail = *c.hit->DamageDetail;
  const Fp ratio = c.attacker ? BattleUtils::GetElementDamageRatio(c.attacker, c.target, EAttrElementType::Ice) : Fp::One;
  BattleUtils::ActorDirectDamage(c.attacker, c.target, detail.AttackBase * detail.SkillDamageMul * share * ratio,
                                 EAttrElementType::Ice);
}

bool ChillAndSlow(TriggerCall& c) {
  if (!c.foe || !c.foe->BuffMgr || !Hurts(c.hit)) return true;
  const Fp dur = c.v(0), strength = c.v(2), least = c.v(4);
  const int stack = c.n(3);
  // The ice damage comes before the look at the slow, so it lands even when the call then returns
  // false.
  DealIce(c, c.v(1));
  const Ptr<Buff> slow = FindBuff(c.foe, "2102");
  // A slow whose duration is below v(4) is left as it is. With v(4) = 1, one of 0.5 ends the call
  // here, while one of 3, or no slow at all, goes on to AddBuffSlow.
  if (slow && slow->Duration() < least) return false;
  ActorFuncUtils::AddBuffSlow(c.player, c.foe, dur, strength, stack);
  return true;
}

void AddCold(TriggerFuncs& f) {
  f("tr2203", "buff 2102, buff 22341") = ChillAndSlow;
  f["tr2224"] = [](TriggerCall& c) {
    const ActorHitResultDamageDetail& detail = *c.hit->DamageDetail;
    // Hits whose own damage is under 1 are refused: a base of 20 with a multiplier of 0.04 is 0.8,
    // so no ice is dealt.
    if (!HasBuffTag(c.target, "slow") || detail.AttackBase * detail.SkillDamageMul < Fp::One) return false;
    DealIce(c, c.v(0));
    return true;
  };
  f["tr2211"] = [](TriggerCall& c) { return !HasBuffTag(c.target, "slow") || HitShieldHarder(c); };
  f("tr2206", "effect Common/buff_609_01") = [](TriggerCall& c) {
    if (!HasBuffTag(c.target, "ice")) return false;
    SceneEffect("Common/buff_609_01", c.target->PositionFp());
    return Give(c.target, {"22061_criR", Fp::Point1, -5}) && Give(c.target, {"22061_criV", Fp::Point1, -c.v(0)});
  };
  f("tr2234", "buff 22341") = [](TriggerCall& c) {
    return HasBuffTag(c.target, "slow") && Give(c.target, {"22341", 1, c.v(1), c.player});
  };
  f["tr2245"] = [](TriggerCall& c) {
    // This searches by the slow tag, not by one buff id, so slows other than 2102 count too.
    // Strength follows the layers: v(0) = 0.03 on 4 layers gives 0.12.
    const Ptr<Buff> slow = c.target->BuffMgr ? c.target->BuffMgr->FindByTagMask(Buff::TagMaskByTagName("slow")) : nullptr;
    return slow && Give(c.target, {"22451", Fp::Point1, c.v(0) * slow->StackOrCoexistLayerCount(), c.player});
  };
  f("tr2264", "buff 22641") = [](TriggerCall& c) {
    return !HasBuffTag(c.foe, "fire") || Give(c.foe, {"22641", c.n(1), c.v(0), c.player});
  };
  f("tr2247", "buff 2101") = [](TriggerCall& c) {
    // The id is compared first, so hits from other sources never reach the chance.
    return c.hit->HitData->Id == "ground_thorn" && ChanceOrEqual(c.v(0)) && Give(c.target, {"2101", c.v(1), 1, c.player});
  };
  f("tr2266", "buff 2102, buff 22341") = [](TriggerCall& c) {
    if (c.foe) ActorFuncUtils::AddBuffSlow(c.player, c.foe, c.v(1), c.v(2), c.n(0));
  };
}

// ---- Spikes, storms and thorns

bool Spike(const TriggerCall& c, Fp2 place, Fp scale, int trigger) {
  ActorFuncUtils::CreateBingzhui(c.player, place, c.v(0), scale, trigger);
  return true;
}

// Returns the storm's duration with the bonus included, because tr2268 works out its cooldown from
// it.
Fp CallStorm(const TriggerCall& c) {
  const Fp dur = c.v(1) + Bonus(c.player, 2272, 1);
  const Fp2 top = At(c.player, ActorBindPos::Top);
  ActorFuncUtils::CreateBingBaoStorm(c.player, {top.x + 2 * c.player->DirFp(), top.y + 5}, c.v(0), dur);
  return dur;
}

bool SetUpTurret(TriggerCall& c) {
  // A player that was itself cast by another gets no turret.
  if (c.player->RootCaster() != c.player) return false;
  if (!OwnBullets(c.player, "icebullet", "bingci_paotai").empty()) return true;
  const Ptr<BulletObj> turret = Shoot(c.player, {800003, "bingci_paotai", c.player->PositionFp() + Fp2{0, 2.5_fp}, {}, 0});
  turret->TargetMgr->SetTarget(c.player);
  const TriggerRef faster = Trigger(c.player, 2242);
  // Each step of trigger 2242 adds a tenth to the firing rate, and the interval is its inverse:
  // n(0) = 5 gives 1 / 1.5, about 0.67.
  const Fp interval = faster ? Fp::One / (Fp::One + Fp::Point1 * faster.n(0)) : Fp::One;
  AddBuff(turret, {"22521", 9999, 1, c.player, 1, MakeParams({{"OverrideMaxStack", 1}, {damageInterval, interval}})});
  return AddTag(turret, "bingci_paotai");
}

bool GrowThorns(TriggerCall& c) {
  const TriggerRef thorns = Trigger(c.player, 2225), more = Trigger(c.player, 2242);
  // The limit is the sum of what two triggers allow. With neither held it is 0, so the test below
  // refuses even when no thorn is out.
  const int most = (thorns ? thorns.n(3) : 0) + (more ? more.n(0) : 0), count = c.n(1);
  if (HasBuffTag(c.target, "slow") || OwnBullets(c.player, "icebullet", "bingci").Count() >= most) return false;
  // The thorns come one after another: a count of 3 queues them at 0, 0.2 and 0.4. The limit is
  // checked once for the whole batch, not before each thorn.
  for (int i = 0; i < count; ++i) Later(c.player, Fp::Point2 * i, "CreateBingci", {{"num", count}});
  return true;
}

void AddSpikes(TriggerFuncs& f) {
  f("tr2238", "bullet 800003") = [](TriggerCall& c) {
    const Ptr<ActorBase> enemy = ScanOne(c.player, Nearby(ActorTargetSort::Random));
    // Each step needs the one before it, so with no enemy in range the result is false and no
    // cooldown starts.
    return enemy && Spike(c, OnGround(enemy->PositionFp()), 1, 2238) && c.Rest(c.v(5));
  };
  f("tr2263", "bullet 800003") = [](TriggerCall& c) {
    if (!c.foe) return;
    const Fp2 place = c.foe->PositionFp();
    for (int i = 0; i < 2; ++i) Spike(c, place, 2.4_fp, 2256);
  };
  f("tr2267", "bullet 800003") = [](TriggerCall& c) {
    return Counts(c.hit) && Spike(c, OnGround(RootOf(c.attacker)->PositionFp()), 1, 2267);
  };
  f("tr2268", "buff 22681") = [](TriggerCall& c) {
    const TriggerRef talent = Trigger(c.player, 9001);
    const Fp share = talent ? talent.v(0) : 2;
    const Fp dur = CallStorm(c);
    // Without trigger 9001 the share is 2, which makes the cooldown equal to the storm's duration.
    // With a share of 1, a storm of 12 rests for 6.
    c.Rest(dur * share / 2);
    return false;
  };
  f("tr2269", "buff 22681") = [](TriggerCall& c) {
    CallStorm(c);
    return false;
  };
  f("tr2212", "bullet 800003") = [](TriggerCall& c) {
    if (!Counts(c.hit)) return false;
    const Fp cd = c.v(2);
    Shoot(c.player, {800003, "behit_icewind", {}, {}, c.v(0)});
    return c.Rest(cd);
  };
  f("tr2252", "buff 22521, bullet 800003") = SetUpTurret;
  f("tr2254", "bullet 800003") = GrowThorns;
}

// ---- The ice blade, which gathers strength beside its hero

Ptr<BulletObj> BladeOf(const Ptr<PlayerObj>& player) {
  const Ptr<ActorBase> blade = Kept(player, "IceBlade");
  return blade ? blade->AsBullet() : nullptr;
}
// The kept blade may exist and yet not be active, so a non-null pointer alone doesn't show that it
// can be used.
bool IsLive(const Ptr<BulletObj>& blade) { return blade && blade->ActiveState == ActorActivity::Active; }

int DoubledByChance(const TriggerCall& c, int count) {
  const TriggerRef twice = Trigger(c.player, 2277);
  return twice && Chance(twice.v(0)) ? count * 2 : count;
}

// Turns a full stack of slow into one burst. The slow is removed afterwards, so the stack has to
// be built up again before the next burst.
bool BurstWhenFrozen(TriggerCall& c) {
  const Ptr<Buff> slow = FindBuff(c.target, "2102");
  if (!slow || slow->Stack() < slow->MaxStack()) return false;
  const TriggerRef larger = Trigger(c.player, 2248), stronger = Trigger(c.player, 2253), sharper = Trigger(c.player, 2284);
  const Fp2 place = Center(c.target);
  Fp scale = larger ? Fp::One + larger.v(1) : Fp::One, bonus = larger ? larger.v(0) : Fp::Zero;
  if (stronger) {
    bonus += stronger.v(0);
    // Damage bonuses add up but scales multiply. Bonuses of 0.3 and 0.2 make the damage v(0) *
    // 1.5, while a larger.v(1) of 0.5 and a bonus of 0.2 make the scale 1.5 * 1.2 = 1.8.
    scale = scale * (Fp::One + Bonus(c.player, 2144));
  }
  if (const Ptr<BulletObj> burst = Shoot(c.player, {800003, "max_stack_boom", place, {}, c.v(0) * (Fp::One + bonus)})) {
    burst->SetScale(scale);
  }
  RemoveBuff(c.target, "2102");
  if (!sharper) return true;
  const Ptr<BulletObj> blade = BladeOf(c.player);
  // The burst has already happened by now; false tells just that trigger 2284 found no blade to
  // sharpen.
  if (!blade) return false;
  const int by = DoubledByChance(c, sharper.n(0));
  SharpenIceBlade(blade, by, place, Fp::Point1 * by);
  return true;
}

void AddBlade(TriggerFuncs& f) {
  f("tr2227", "bullet 800003") = BurstWhenFrozen;
  f["tr2280"] = [](TriggerCall& c) {
    ActorFuncUtils::CreateOrUpdateXuanBingJian(c.player);
    return false;
  };
  f["tr2274"] = [](TriggerCall& c) {
    AddTrigger(c.player, 22751, 1);
    AddTrigger(c.player, 22761, 1);
    ActorFuncUtils::CreateOrUpdateXuanBingJian(c.player);
    return false;
  };
  f["tr2276"] = [](TriggerCall& c) {
    const Ptr<BulletObj> blade = BladeOf(c.player);
    if (!IsLive(blade)) ActorFuncUtils::CreateOrUpdateXuanBingJian(c.player);
    else if (ParamsOf(blade).GetI("iceBladeStack") > 53 && blade->ActionMgr->CurrentActionName() == "iceblade") {
      // This needs a stack of 54 or more. The check on the action name keeps a blade that is busy
      // with another action from being pulled out of it.
      blade->ActionMgr->ChangeAction("iceblade_pre_attack");
    }
    return false;
  };
  f["tr2275"] = [](TriggerCall& c) {
    const Ptr<BulletObj> blade = BladeOf(c.player);
    if (!IsLive(blade)) {
      ActorFuncUtils::CreateOrUpdateXuanBingJian(c.player);
      // A blade made in this call isn't sharpened by it; that begins with the next call that finds
      // it live.
      return false;
    }
    const int by = DoubledByChance(c, 1);
    SharpenIceBlade(blade, by, c.target ? Center(c.target) : Center(c.player) + Fp2{c.player->DirFp(), 0}, Fp::Point2 * by);
    return false;
  };
}

// ---- Buffs for the number of those who are slowed

bool CountFrozen(TriggerCall& c) {
  const int least = c.n(3), most = c.n(5);
  const auto& found = ScanAll(c.player, Nearby());
  const int count = found.Count();
  int slowed = 0;
  for (const auto& enemy : found) slowed += static_cast<bool>(FindBuff(enemy, "2102"));
  const bool isWithin = count >= least && count <= most;
  // Within the range, all the enemies found must be slowed, and there must be at least one. Above
  // it, as many as the upper limit is enough. With 3 and 5 as limits, 4 found and 4 slowed pass, 4
  // found and 3 slowed fail, 8 found and 5 slowed pass, and 2 found fail.
  if (isWithin ? count < 1 || slowed < count : count < most || slowed < most) return false;
  return Give(c.player, {"22351", 3, c.v(0), c.player}) && c.Rest(c.v(2));
}

void AddCrowds(TriggerFuncs& f) {
  f["tr2215"] = [](TriggerCall& c) {
    if (Trigger(c.player, 2252) && !HasTag(c.player, "fenshen")) return;
    if (const TriggerRef more = Trigger(c.player, 2265)) AddBuff(c.player, {"22351", 3, more.v(0), c.player});
    ActorFuncUtils::AddBuff22151(c.player, c.player, 999, 1, 1);
  };
  f["tr2235"] = CountFrozen;
  f("tr2239", "buff 22391") = [](TriggerCall& c) {
    // At the stack limit the call returns true without looking at the dead or giving the buff
    // again.
    if (FindBuff(c.player, "22391") && BuffStack(c.player, "22391") >= c.n(1)) return true;
    return HasBuffTag(c.dead, "slow") && Give(c.player, {"22391", 999, c.v(0), c.player});
  };
}

}  // namespace

void AddIce(TriggerFuncs& f) {
  AddCold(f);
  AddSpikes(f);
  AddBlade(f);
  AddCrowds(f);
}

}  // namespace zarn
