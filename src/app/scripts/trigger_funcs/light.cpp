/*
 * Fills a trigger table with handlers that turn game events into flashes, spears, fields, shields
 * and marks of light. AddLight registers them in two groups, each under a name and, for many, a
 * list of the buffs and bullets involved. A running handler takes its numbers from the TriggerCall
 * through v and n, tests the state of player, foe or hit, then creates bullets or buffs and may
 * hand a cooldown to Rest or RestShared. Other triggers held by the player, looked up by number,
 * change reach, damage or pace.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {
namespace {

using Utils = ActorFuncUtils;

// Bullets shot directly by this group come through here, so they share the id 800004 and differ by
// action name. Callers that go on to use the returned bullet test the pointer first.
Ptr<BulletObj> Gleam(const TriggerCall& c, const char* action, Fp2 place, Fp damage) {
  return Shoot(c.player, {800004, action, place, {}, damage});
}

// The constant true lets callers chain a cooldown with &&. The trigger argument is the handler's
// own number with a 1 added at the end, so tr3508 passes 35081.
bool Flash(const TriggerCall& c, Fp blinding, int trigger) {
  Utils::CreateShanGuang(c.player, Center(c.player), 0, blinding, 0, nullptr, trigger);
  return true;
}

bool Spears(const TriggerCall& c, int count, int trigger) {
  Utils::CreateGuangQiang(c.player, c.player->PositionFp(), c.v(0), count, nullptr, trigger, 0);
  return true;
}

// ---- Flashes, spears and fields of light

bool FlashWhenNear(TriggerCall& c) {
  // The bonus shortens the cooldown as a fraction: with v(0) at 10 and a bonus of 0.2, cd is 10 *
  // (1 - 0.2) = 8.
  const Fp reach = Trigger(c.player, 3518) ? 3.5_fp : 2, cd = c.v(0) * (Fp::One - Bonus(c.player, 3541));
  const auto& found =
      ScanAll(c.player, {Box(reach, reach), ActorTargetSort::Default, ActorTargetFactionFilter::enemy, Vulnerable()});
  // This must come before all_of, which is true for an empty range and would make the handler
  // return true with nobody near.
  if (found.empty()) return false;
  const auto isBorn = [](const auto& enemy) { return enemy->ActionMgr->CurrentActionName() == "born"; };
  // If every enemy found is still in "born", the result is true with no flash and no cooldown. One
  // enemy past that action is enough to flash and rest.
  return std::ranges::all_of(found, isBorn) || (Flash(c, c.v(1), 35081) && c.Rest(cd));
}

bool SpreadField(TriggerCall& c) {
  // With AutoSummonLight at zero the player must be in squat_loop, and no enemy is needed. With
  // any other value the pose doesn't matter, but an enemy must be inside the 3 by 3 box.
  if (c.player->Attr->FinalAttr[EAttrType::AutoSummonLight] == Fp::Zero) {
    if (c.player->ActionMgr->CurrentActionName() != "squat_loop") return false;
  } else {
    Scan near{Box(3, 3), ActorTargetSort::Default, ActorTargetFactionFilter::enemy, Vulnerable()};
    near.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
    if (ScanAll(c.player, near).empty()) return false;
  }
  Utils::CreateGuangZhen(c.node, c.player, c.player->PositionFp(), 0, c.n(3));
  return true;
}

bool HolyFlash(TriggerCall& c) {
  const TriggerRef larger = Trigger(c.player, 3510), columns = Trigger(c.player, 3512);
  const Fp damage = c.v(0), bonus = Bonus(c.player, 3510) + Bonus(c.player, 3511);
  if (columns) {
    const Fp strength = columns.n(0);
    const Fp2 ground = OnGround(c.player->PositionFp());
    // Four columns stand at ground height, two on each side, leaving the middle to the main flash.
    // Their strength comes from trigger 3512 and isn't raised by the bonus below.
    for (const int x : {-1, -2, 1, 2}) Gleam(c, "holyLight", ground + Fp2{x, 0}, strength);
  }
  // Both bonuses are added before scaling: damage 100 with bonuses 0.2 and 0.1 gives 100 * 1.3 =
  // 130.
  const Ptr<BulletObj> flash = Gleam(c, "shanguang", Center(c.player), damage * (Fp::One + bonus));
  if (flash) flash->SetScale(larger ? 1.5_fp : 1);
  return true;
}

void AddFlashes(TriggerFuncs& f) {
  f("tr3501", "buff 2303, bullet 800004") = [](TriggerCall& c) { return Spears(c, c.n(2), 35011); };
  f("tr3547", "buff 2303, bullet 800004") = [](TriggerCall& c) { return Spears(c, c.n(1), 35471); };
  f("tr3549", "buff 2303, bullet 800004") = [](TriggerCall& c) {
    return Spears(c, c.n(1), 35491) && RestShared(c, c.v(2), 9001);
  };
  f("tr3504", "buff 35261_end, bullet 800004") = [](TriggerCall& c) {
    const Fp highlight = c.v(1), cd = c.v(2);
    Utils::CreateGuangZhen(c.node, c.player, c.player->PositionFp(), c.v(0), 5);
    return c.Rest(cd, highlight);
  };
  f("tr3555", "buff 3023_11, buff 35261_end, bullet 800004") = [](TriggerCall& c) { return Flash(c, c.v(0), 35551); };
  f("tr3531", "buff 3023_11, buff 35261_end, bullet 800004") = [](TriggerCall& c) {
    // A hit that doesn't count yields true without a flash, unlike the poison handlers that return
    // false for it.
    return !Counts(c.hit) || Flash(c, c.v(0), 35311);
  };
  f("tr3508", "buff 3023_11, buff 35261_end, bullet 800004") = FlashWhenNear;
  f("tr3526", "buff 3023_11, buff 35261_end, bullet 800004") = SpreadField;
  f("tr3502", "bullet 800004") = HolyFlash;
  f("tr3525", "bullet 800004") = [](TriggerCall& c) {
    if (const Ptr<BulletObj> flash = Gleam(c, "shanguang_dash_dodge", OnGround(Center(c.player)), 0)) {
      ParamsOf(flash).Set("BlindingTime", c.v(1));
    }
  };
  f("tr3550", "bullet 800004") = [](TriggerCall& c) {
    const Fp cd = c.v(2);
    // The cooldown is passed on even when no bullet came back; only the targeting depends on it.
    if (const Ptr<BulletObj> mark = Gleam(c, "shengguangbiaoji", Center(c.player), 0)) mark->TargetMgr->SetTarget(c.player);
    return RestShared(c, cd);
  };
}

// ---- Marks, shields and counted light

bool CountLight(TriggerCall& c) {
  const ActionType doing = c.player->ActionMgr->CurrentActionType();
  const bool isCalm = !ActorDefine::IsAttackState(doing) && !ActorDefine::IsPassiveState(doing);
  const bool isOpen = !FindBuff(c.player, "35211") && (isCalm || Trigger(c.player, 3535));
  // 35211_hold lets counting go on in any action and even while 35211 is active. Without it, 35211
  // must be absent and the player either calm or holding trigger 3535.
  if (!isOpen && !FindBuff(c.player, "35211_hold")) return false;
  const Fp strength = c.v(0);
  Fp cd = c.v(1), enough = c.v(2);
  AddBuff(c.player, {"35211_count", 999, 1, c.player});
  // Turns extra time into extra layers, so it has to use cd before the next step shortens it: 2
  // more at a cd of 0.5 adds 4 layers.
  if (const TriggerRef later = Trigger(c.player, 3536)) enough += later.v(0) / cd;
  if (const TriggerRef sooner = Trigger(c.player, 3534); sooner && FindBuff(c.player, "35261_dam")) {
    // Takes time off the whole count by shrinking each step. With 10 layers at 0.5 the whole is 5;
    // taking off 1 gives cd 0.5 * 4 / 5 = 0.4, and 10 layers then take 4.
    const Fp whole = enough * cd;
    cd = cd * ((whole - sooner.v(0)) / whole);
  }
  // The layer added above is already included here. Reaching the goal grants 35211 and drops the
  // counter, so the next count starts afresh.
  if (const Ptr<Buff> count = FindBuff(c.player, "35211_count"); count && count->Stack() >= enough) {
    AddBuff(c.player, {"35211", 9999, strength, c.player});
    RemoveBuff(c.player, "35211_count");
  }
  c.Rest(cd);
  return false;
}

void AddMarksOfLight(TriggerFuncs& f) {
  f("tr3532", "buff 35321") = [](TriggerCall& c) { Utils::AddBuffGuangdun(c.player, c.player, c.v(2), c.v(0)); };
  f["tr3558"] = [](TriggerCall& c) { Utils::AddBuffLightMark(c.player, c.foe, c.v(1), c.v(0)); };
  f["tr3553"] = [](TriggerCall& c) {
    Scan scan{Box(5, 5), ActorTargetSort::Random};
    // Enemies already carrying the lightmark tag are left out, so repeated calls spread the mark
    // instead of renewing it.
    scan.filter.NoBuffTag = "lightmark";
    const Ptr<ActorBase> enemy = ScanOne(c.player, scan);
    if (enemy) Utils::AddBuffLightMark(c.player, AsPlayer(enemy), c.n(1), c.v(0));
    return static_cast<bool>(enemy);
  };
  f["tr3516"] = [](TriggerCall& c) {
    return HasBuffTag(c.target, "light") && Give(c.target, {"35161", Fp::Point05, -c.v(0), c.player});
  };
  f["tr3507"] = [](TriggerCall& c) {
    // Within the attacker's first 0.15 of Time no buff is given and the result is true, the same
    // as when there is no foe.
    if (!c.foe || c.attacker->Time <= .15_fp) return true;
    AddBuff(c.foe, {"35071", c.v(1), 1, c.attacker});
    return false;
  };
  f("tr3527", "buff 35021") = [](TriggerCall& c) {
    if (c.player->Attr->HP() <= Fp::Zero || c.hit->DamageTotal() <= Fp::One) return true;
    return Give(RootOf(c.attacker), {"35021", c.v(0), 1, c.player}) && c.Rest(c.v(1));
  };
  f["tr3548"] = [](TriggerCall& c) {
    const bool isLight = c.hit->DamageElement() == EAttrElementType::Light;
    // The health threshold is inclusive, and v(0) is an increase rather than a factor: 0.3 passes
    // 1.3.
    if (isLight && c.player->Attr->HPR() >= c.v(1)) ScaleDamage(c.hit, Fp::One + c.v(0));
    return false;
  };
  f("tr3521", "buff 35211, buff 35211_count") = CountLight;
}

}  // namespace

void AddLight(TriggerFuncs& f) {
  AddFlashes(f);
  AddMarksOfLight(f);
}

}  // namespace zarn
