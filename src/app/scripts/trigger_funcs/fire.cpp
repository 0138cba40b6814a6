/*
 * Fills the trigger table with handlers for blasts, burns, fireballs, mines and summoned spirits.
 * AddFire runs three registering functions, which store the handlers by trigger name. A handler
 * takes a TriggerCall, tests the body or hit it carries, reads its numbers through c.v and c.n,
 * then shoots a bullet, gives a buff or queues work. Other triggers the player holds, looked up by
 * number with Trigger and Bonus, change damage, cooldown or count. The handlers are stateless:
 * what lasts between calls sits in buffs, the node's success count and the player's parameters.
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

constexpr int toxin = 4;  // a series of blessings

Ptr<BulletObj> Blaze(const TriggerCall& c, const char* action, Fp2 place, Fp damage) {
  return Shoot(c.player, {800001, action, place, {}, damage});
}

// ---- Rings and bursts

bool RingOfFire(const TriggerCall& c, Fp damage, int trigger) {
  // The constant true lets callers end a condition with this call, so that their own test alone
  // decides the result.
  ActorFuncUtils::CreateHuoHuan(c.player, Center(c.player), damage, nullptr, trigger, 0);
  return true;
}

// However many seeds are near, they are all destroyed and one blast at the player's centre takes
// their place. With no seed the call returns true and nothing is shot. Holding trigger 2428 adds a
// share: with v(0) = 100 and v(1) = 0.5 the blast does 150 instead of 100.
bool BurstSeeds(TriggerCall& c) {
  const Scan near{Box(2, 2), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  bool hasSeeds = false;
  for (const auto& bullet : ScanBullets(c.player, near)) {
    const std::string action = bullet->ActionMgr->CurrentActionName();
    if (action != "huanraohuozhong" && action != "huanraohuozhong_s") continue;
    hasSeeds = true;
    bullet->OnActionChangeToDestroy();
  }
  if (!hasSeeds) return true;
  const Fp more = Trigger(c.player, 2428) ? c.v(1) : Fp::Zero;
  Blaze(c, "kill_fireboom", Center(c.player), c.v(0) * (Fp::One + more));
  return true;
}

void AddBlasts(TriggerFuncs& f) {
  // Both this handler and tr2450 make the ring after a test of the hit, but they differ when the
  // test fails: this one then returns true, tr2450 returns false.
  f("tr2410", "bullet 800001") = [](TriggerCall& c) { return !Hurts(c.hit) || RingOfFire(c, c.v(3), 24101); };
  f("tr2450", "bullet 800001") = [](TriggerCall& c) { return Counts(c.hit) && RingOfFire(c, c.v(0), 24501); };
  f("tr2442", "bullet 800001") = [](TriggerCall& c) {
    // The bonus is a share taken off the cooldown: v(1) = 10 with a bonus of 0.2 gives 8.
    const Fp cd = c.v(1) * (Fp::One - Bonus(c.player, 2451));
    RingOfFire(c, c.v(0), 24421);
    c.Rest(cd);
    return false;
  };
  f("tr2406", "bullet 800001") = [](TriggerCall& c) {
    if (!HasBuffTag(c.dead, "fire")) return false;
    // The blast takes its place from the body, so it has to come before ClearBody.
    Blaze(c, "kill_fireboom", Center(c.dead), c.v(0) + Bonus(c.player, 2407, 2));
    return ClearBody(c.dead);
  };
  f("tr2415", "bullet 800001") = [](TriggerCall& c) { Blaze(c, "kill_fireboom", Center(c.target), c.v(0)); };
  f("tr2471", "bullet 800001") = BurstSeeds;
  f("tr2445", "bullet 800001") = [](TriggerCall& c) {
    if (!c.foe) return false;
    // Both numbers are drawn before the fire test, so a foe without the tag uses them up too;
    // moving the test up would shift later draws. Each offset is (x - 0.5) * 0.5, so a draw of 0.9
    // moves the blast by 0.2 and a draw of 0 by -0.25.
    const Fp x = BattleUtils::Random01();
    const Fp y = BattleUtils::Random01();
    const Fp2 place = Center(c.foe) + Fp2{(x - Fp::Point5) * Fp::Point5, (y - Fp::Point5) * Fp::Point5};
    if (!HasBuffTag(c.foe, "fire")) return false;
    // The chance decides about the blast alone; a burning foe gives true either way.
    if (ChanceOrEqual(c.v(1))) Blaze(c, "hit_boom", place, c.v(0));
    return true;
  };
}

// ---- Burning

bool BurnAround(TriggerCall& c) {
  const int each = c.n(3);
  // Lets one call in n(3) through, by the success count kept on the node: with n(3) = 5 the counts
  // 4, 9 and 14 pass. Calls that are held back return true. Testing for zero or less first also
  // keeps the remainder from dividing by zero.
  if (each <= 0 || c.node->TriggerSuccTimes % each != each - 1) return true;
  const Fp dur = c.v(0) * (Fp::One + Bonus(c.player, 2414));
  // The duration is multiplied by its bonus but the interval is divided, so a larger bonus means
  // faster ticks: 1 with a bonus of 0.25 becomes 0.8.
  const Fp interval = c.v(4) / (Fp::One + Bonus(c.player, 2413));
  AddBuff(c.player, {"24121", dur, 1, c.player, 1, MakeParams({{damageInterval, interval}})});
  return c.Rest(dur);
}

bool MarkAndBurst(TriggerCall& c) {
  if (!c.foe) return false;
  // The call that would complete the stack sets off the boom instead of adding a mark. With n(2) =
  // 3, a foe at 0 or 1 marks gets another, and a foe at 2 gets 24291_boom.
  if (FindBuff(c.foe, "24291") && BuffStack(c.foe, "24291") >= c.n(2) - 1) {
    return Give(c.foe, {"24291_boom", 1, c.v(0), c.player});
  }
  return Give(c.foe, {"24291", c.v(1), 1, c.player});
}

void AddBurns(TriggerFuncs& f) {
  f("tr2402", "buff 1116") = [](TriggerCall& c) {
    if (c.foe) ActorFuncUtils::AddBuffFire(c.player, c.foe, c.v(0), c.v(1), 1);
    // The burn goes to c.foe but the result follows c.target, so a call with a target and no foe
    // still returns true.
    return static_cast<bool>(c.target);
  };
  f("tr2416", "buff 26011, buff 26011_debuff, buff 26021_bati") = [](TriggerCall& c) {
    if (!HasBuffTag(c.dead, "fire")) return false;
    ActorFuncUtils::AddBuffHot(c.player, c.v(0), 0, c.v(1));
    return true;
  };
  f("tr2441", "buff 24411") = [](TriggerCall& c) {
    const Fp dur = c.v(1), cd = c.v(3);
    // The cooldown starts only if the buff was given, because && stops at a failed Give.
    return Give(c.player, {"24411", dur, c.v(0), c.player}) && c.Rest(cd, dur);
  };
  f("tr2455", "buff 24551") = [](TriggerCall& c) { ActorFuncUtils::AddBuffHuoJingLing(c.player, 9999, c.v(0), c.v(2)); };
  f("tr2412", "buff 24121") = BurnAround;
  f["tr2425"] = [](TriggerCall& c) { return HasBuffTag(c.target, "fire") && ScaleDamage(c.hit, Fp::One + c.v(0)); };
  f["tr2429"] = MarkAndBurst;
  f["tr2436"] = [](TriggerCall& c) { return GiveForSeries(c, toxin, "24361"); };
}

// ---- Fireballs, mines and spirits

bool SetUpLauncher(TriggerCall& c) {
  const Fp damage = c.v(3);
  const TriggerRef more = Trigger(c.player, 2422), flash = Trigger(c.player, 3542);
  // The extra count lengthens the launcher's own buff by 0.05 apiece. With n(4) = 3 and 1 more
  // from trigger 2422 it is 4, and buff 24191 lasts 1 + 0.05 * 4 = 1.2.
  const int extra = c.n(4) + (more ? more.n(0) : 0);
  const Fp cd = c.v(5);
  const Ptr<BulletObj> launcher = Blaze(c, "huodanfasheqi", Center(c.player), damage);
  if (Trigger(c.player, 2433)) AddBuff(c.player, {"24331", 10, 1, c.player});
  if (flash) ActorFuncUtils::CreateShanGuang(c.player, Center(c.player), 0, flash.v(0), 1, nullptr, 35421);
  AddBuff(launcher, {"24191", Fp::One + Fp::Point05 * extra, damage, c.player});
  return RestShared(c, cd, 9001);
}

bool LayMines(TriggerCall& c) {
  // Here the bonus is subtracted, not applied as a share: v(4) = 8 with a bonus of 2 rests for 6.
  // The same figure is the duration of buff 24431_cdeffect, so that buff and the cooldown are of
  // equal length.
  const Fp damage = c.v(0), cd = c.v(4) - Bonus(c.player, 2446);
  const Fp2 center = Center(c.player);
  const auto lay = [&](int x) { ActorFuncUtils::CreateDiLei(c.player, center + Fp2{x, 0}, damage, nullptr, 24431); };
  lay(1);
  lay(-1);
  // Two mines lie one unit to either side; the third goes between them, and its chance isn't tried
  // unless the player holds trigger 2448.
  if (const TriggerRef third = Trigger(c.player, 2448); third && Chance(third.v(0))) lay(0);
  c.Rest(cd);
  return Give(c.player, {"24431_cdeffect", cd, 1, c.player});
}

bool CallSpirits(TriggerCall& c) {
  const Ptr<ActorHitResult> blow = c.dead ? c.dead->LastBehitResult : nullptr;
  if (!blow || !blow->HitData) return true;
  const std::string& by = blow->HitData->Id;
  // The killing blow decides. The first id counts for everybody, the second just for a player with
  // trigger 2138, and other blows return true with no spirit called.
  if (by != "firebullet_jinenghuodan" && !(by == "thunderbullet_dianqiu" && Trigger(c.player, 2138))) return true;
  const Fp damage = c.v(0), life = c.v(2);
  const Fp2 place = c.dead->PositionFp();
  const int count = ParamsOf(c.player).GetI("hjlNum");
  for (int i = 0; i < count; ++i) {
    const Fp x = BattleUtils::Random01();
    const Fp y = BattleUtils::Random01();
    // The spirits are queued with a delay of 0 and get plain numbers, so the queued work needs
    // nothing from the dead body. Draws of 0.3 and 0.4 put one at -0.2 across and 1.4 up from
    // where the body stood.
    Later(c.player, 0, "CreateHuoJingLing",
          {{"dam", damage},
           {"lifetime", life},
           {"pos_x", place.x + x - Fp::Point5},
           {"pos_y", place.y + y + 1},
           {"notarget", 1}});
  }
  return true;
}

void AddFireballs(TriggerFuncs& f) {
  f("tr2401", "bullet 800001") = [](TriggerCall& c) {
    // Shoot may hand back null, so the bullet is tested before it is told to target the player who
    // shot it.
    if (const Ptr<BulletObj> dash = Blaze(c, "huoyanchongci", Center(c.player), 0)) dash->TargetMgr->SetTarget(c.player);
    return false;
  };
  f("tr2411", "bullet 800001") = [](TriggerCall& c) {
    Blaze(c, "huozhong", Center(c.player), c.v(3));
    ParamsOf(c.player).Set("Limit_Times", 6);
  };
  f("tr2418", "bullet 800001") = [](TriggerCall& c) {
    Blaze(c, Trigger(c.player, 2420) ? "dahuoqiu_born" : "xiaohuoqiu_born", c.player->PositionFp() + Fp2{0, 2.5_fp}, c.v(0));
  };
  f("tr2419", "buff 24191, buff 24331, buff 3023_11, buff 35261_end, bullet 800001, bullet 800004") = SetUpLauncher;
  f("tr2427", "buff 24271, bullet 800001") = [](TriggerCall& c) {
    ActorFuncUtils::CreateHuoZhong(c.player, c.v(1), c.n(2), c.v(0));
  };
  f("tr2443", "buff 24431_cdeffect, bullet 800001") = LayMines;
  f["tr2444"] = [](TriggerCall&) { return false; };  // it stands in tables, and scripts needn't be asked for it
  f["tr2463"] = CallSpirits;
  f("tr2482", "bullet 800001") = [](TriggerCall& c) {
    if (!HasBuffTag(c.target, "fire")) return true;
    // The start point is moved from the top of the player against the facing direction. If it
    // falls exactly on the target's centre there is no direction to normalize, and normalizesafe
    // then yields the zero vector passed as its fallback.
    const Fp2 from = At(c.player, ActorBindPos::Top) - Fp2{c.player->DirFp(), 0};
    ActorFuncUtils::CreateHuoDan(c.player, from, MathFp::normalizesafe(Center(c.target) - from, Fp2{}), c.v(0), nullptr,
                                 24821);
    return true;
  };
}

}  // namespace

void AddFire(TriggerFuncs& f) {
  AddBlasts(f);
  AddBurns(f);
  AddFireballs(f);
}

}  // namespace zarn
