/*
 * Registers handlers that reward the player for hits, for kills and for the player's own
 * condition, and a few that mark the opponent. Rewards are health, MP or SP balls, short buffs, or
 * MP written straight to the attributes. AddRewards runs the three groups and then lists buffs for
 * two names registered in a loop. Kill rewards that need a running total share CountKills, which
 * keeps the total as layers of a buff on the player, so the count lasts only as long as that buff.
 */
#include "app/battle/player/player_combo.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"
#include "config/xlsx_fixed_point/skill_damage.h"

namespace zarn {
namespace {

Fp ShareOfHealth(const TriggerCall& c, Fp share) { return share * c.player->Attr->MaxHp(); }

// ---- For hits

bool MarkNearAndFar(TriggerCall& c) {
  if (!c.foe) return false;
  // A distance of exactly 3 counts as far.
  const bool isNear = MathFp::length(c.player->PositionFp() - c.foe->PositionFp()) < 3;
  AddBuff(c.foe, {isNear ? "50501_hit_near" : "50501_hit_far", c.v(1), 1, c.player});
  // Both marks must be present at once, so the foe has to be hit from each range before the first
  // mark runs out.
  if (FindBuff(c.foe, "50501_hit_near") && FindBuff(c.foe, "50501_hit_far")) {
    AddBuff(c.foe, {"50501_target", Fp::Point01, c.v(1), c.player});
  }
  return true;
}

bool MarkAttacker(TriggerCall& c) {
  const Ptr<ActorBase> attacker = RootOf(c.attacker);
  // Damage of 1 or less doesn't count as a hit here, and an attacker at 1 health or less is left
  // alone.
  if (!attacker || attacker->Attr->HP() <= Fp::One || c.hit->DamageTotal() <= Fp::One) return false;
  const Fp chance = c.v(0), dur = c.v(1);
  AddBuff(attacker, {"2102_jn_start", c.v(2), c.v(3), c.player});
  // Only this second buff depends on the roll; the first is given regardless, and the result is
  // true either way.
  if (Chance(chance)) AddBuff(attacker, {"2107_start", dur, 1, c.player});
  return true;
}

bool GainMpBySkill(TriggerCall& c) {
  if (!c.hit || c.hit->DamageTotal() <= Fp::One) return false;
  const Ref<SkillDamageFixedPointWrap> skill = c.hit->SkillDamageConf;
  // Guards both the index and the division in the next step: the ratio list must have an entry and
  // the hit count must be above zero.
  if (!skill || skill->DamageRatio().empty() || skill->HitTimes() <= Fp::Zero) return false;
  // Spreads the skill's first ratio over its hits, so a skill of many hits doesn't gain more: 300
  // over 3 hits is 100 for each.
  const Fp ratio = skill->DamageRatio()[0] / skill->HitTimes();
  Fp factor = 1;
  if (HasAll(c.player, {6622, 6623})) factor += Fp::Point5;
  // The second set contains the first, so the steps add up to factors of 1, 1.5 or 2. With a ratio
  // of 100, v(1) of 2 and a factor of 1.5, the buff gets 100 * 2 * 1.5 * 0.01 = 3.
  if (HasAll(c.player, {6622, 6623, 6620})) factor += Fp::Point5;
  return Give(c.player, {"1112", Fp::Point1, ratio * c.v(1) * factor * Fp::Point01, c.player});
}

void AddForHits(TriggerFuncs& f) {
  f["tr5025"] = [](TriggerCall& c) {
    // Only horizontal distance matters, so a target straight above or below never qualifies.
    return MathFp::abs(c.target->PositionFp().x - c.player->PositionFp().x) > c.v(1) &&
           Give(c.target, {"50251_target", Fp::Point01, c.v(0), c.player});
  };
  f("tr5112", "effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2") = [](TriggerCall& c) {
    if (c.hit->DamageTotal() >= ShareOfHealth(c, c.v(1))) HpBall(c.player, c.player->PositionFp(), c.v(0));
    return false;
  };
  for (const auto& [name, buff] : {std::pair{"tr5113", "51131"}, {"tr5118", "51181"}}) {
    // The buff name is captured by value because the handler outlives the loop; the pointer stays
    // good since it refers to a string literal.
    f[name] = [buff](TriggerCall& c) {
      if (Hurts(c.hit)) AddBuff(c.player, {buff, c.v(0), 1, c.player});
      return false;
    };
  }
  f("tr5114", "buff 2203") = [](TriggerCall& c) {
    if (c.hit->DamageTotal() >= ShareOfHealth(c, c.v(0))) AddBuff(c.player, {"2203", c.v(1), 1, c.player});
    return false;
  };
  f("tr5117", "buff 5103, buff 51171") = [](TriggerCall& c) {
    const Fp pause = c.v(1);
    // Buff 51171 acts as the cooldown: it is set below for the length of the pause, and while it
    // lasts a heavy hit gives nothing.
    if (c.hit->DamageTotal() < ShareOfHealth(c, c.v(0)) || FindBuff(c.player, "51171")) return false;
    AddBuff(c.player, {"2206", Fp::Point5, 1, c.player});
    AddBuff(c.player, {"51171", pause, 1, c.player});
    AddBuff(c.player, {"5103", pause, 1, c.player});
    return false;
  };
  f["tr6010"] = [](TriggerCall& c) {
    return Trigger(c.player, 6009) && Hurts(c.hit) && SpBall(c.player, Center(c.player), c.v(1));
  };
  f("tr6591", "buff selka_excution_ok") = [](TriggerCall& c) {
    const Ptr<ActorBase> attacker = RootOf(c.attacker);
    // An attacker that fails the tag test returns true without receiving the buff.
    return !HasTag(attacker, "Boss", "Monster") || Give(attacker, {"selka_excution_ok", 5, 1, c.player});
  };
  f("tr5050", "buff $buff, buff $id") = MarkNearAndFar;
  f["tr5121"] = MarkAttacker;
  f["tr6531"] = [](TriggerCall& c) {
    if (!c.hit || c.hit->DamageTotal() <= Fp::One) return;
    // The pair is tested first because trigger 6522 alone would also match: both give 10, 6522
    // alone 7, otherwise 4.
    const int gain = HasAll(c.player, {6522, 6529}) ? 10 : Trigger(c.player, 6522) ? 7 : 4;
    c.player->Attr->SetMP(c.player->Attr->GetMP(2) + gain, 2);
  };
  f["tr6621"] = GainMpBySkill;
}

// ---- For kills

// Each kill of a monster adds a layer to a buff; with enough of them there is a reward as well.
template <class Reward> auto CountKills(const char* counter, int dur, int enough, Reward reward) {
  // The arguments dur and enough are positions in the call's values, not the values themselves.
  // They are captured by copy since the returned handler outlives this call.
  return [=](TriggerCall& c) {
    if (!HasTag(c.dead, "Monster")) return false;
    const Fp lasts = c.v(dur);
    // The layers are read before this kill is added. With a goal of 3, kills one to three build
    // layers and the fourth is the first to be rewarded. Nothing here resets the counter, so later
    // kills are rewarded too while it lasts.
    if (FindBuff(c.player, counter) && BuffStack(c.player, counter) >= c.n(enough)) reward(c);
    AddBuff(c.player, {counter, lasts, 1, c.player});
    return false;
  };
}

void AddForKills(TriggerFuncs& f) {
  f["tr5038"] = [](TriggerCall& c) {
    // Below a height of 0.2 the result is true with no ball, so only kills made off the ground pay
    // out.
    return Height(c.player) < Fp::Point2 || (HasTag(c.dead, "Monster") && MpBall(c.player, Center(c.dead), c.v(0)));
  };
  f["tr5040"] = [](TriggerCall& c) { return HasTag(c.dead, "Monster") && MpBall(c.player, Center(c.dead), c.v(0)); };
  f("tr5120", "effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2") = [](TriggerCall& c) {
    if (!HasTag(c.dead, "Boss")) return false;
    HpBall(c.player, Center(c.dead), c.v(0));
    return true;
  };
  f("tr6725", "buff bl_fire") = [](TriggerCall& c) {
    return c.dead && c.dead->BaseID() == 906301 && Give(c.player, {"bl_fire", 10, 1, c.player});
  };
  f("tr5042", "buff 50421, effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2") =
      CountKills("50421", 1, 2, [](TriggerCall& c) { HpBall(c.player, Center(c.dead), c.v(0)); });
  f("tr5044", "buff 50441") = CountKills("50441", 1, 2, [](TriggerCall& c) { MpBall(c.player, Center(c.dead), c.v(0)); });
  // The life of the counter is at position 2 and the goal at 1, the other way round from tr5042
  // and tr5044.
  f("tr5107", "buff 51071, buff 51071_jianshang") = CountKills("51071", 2, 1, [](TriggerCall& c) {
    AddBuff(c.player, {"51071_jianshang", 9999, 1, c.player});
  });
  f("tr5111", "buff 51111, buff 51111_hpmax") = CountKills("51111", 2, 1, [](TriggerCall& c) {
    const int rewards = BuffStack(c.player, "51111_hpmax");
    if (rewards <= c.n(3)) AddBuff(c.player, {"51111_hpmax", 99999, c.v(0) * rewards, c.player});
  });
  f("tr5115", "effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2") = [](TriggerCall& c) {
    // One is added before comparing, so a goal of 10 is met from a ComboKillNum of 9. Past that
    // point the result is true even if the roll fails.
    if (!c.player->ComboKill || c.player->ComboKill->ComboKillNum + 1 < c.n(0)) return false;
    if (Chance(c.v(1))) HpBall(c.player, Center(c.dead), c.v(2));
    return true;
  };
}

// ---- For one's own state

void AddForOwnState(TriggerFuncs& f) {
  f("tr4305", "buff 43051") = [](TriggerCall& c) {
    return c.GiveOwn(c.player, {"43051", 9999, c.v(0) * c.player->Attr->MaxHp(), c.player});
  };
  f["tr5024"] = [](TriggerCall& c) {
    return HasBuffTag(c.player, "fast") && Give(c.player, {"50241", 1, c.v(0), c.player});
  };
  f("tr5027", "buff 50271") = [](TriggerCall& c) {
    return c.player->Attr->HPR() < c.v(0) && Give(c.player, {"50271", 1, 7, c.player});
  };
  f["tr5048"] = [](TriggerCall& c) { return MpBall(c.player, Center(c.player), c.v(0)); };
  f("tr5102", "buff 51021") = [](TriggerCall& c) {
    const bool isWeak = c.player->Attr->HPR() <= c.v(1);
    // Above the threshold the buff is still given, but with zero strength, instead of being
    // removed.
    return Give(c.player, {"51021", 999, isWeak ? c.v(0) : Fp::Zero, c.player});
  };
  f("tr5039", "buff 50391_skill") = [](TriggerCall& c) {
    if (!c.player->ComboKill) return false;
    // This comparison is strict, unlike tr5115: with n(2) at 10, ComboKillNum must reach 10, not
    // 9.
    if (c.player->ComboKill->ComboKillNum + 1 > c.n(2)) AddBuff(c.player, {"50391_skill", c.v(1), c.v(0), c.player});
    return true;
  };
  f("tr5046", "buff 50461") = [](TriggerCall& c) {
    const int combo = c.player->Combo->ComboNum;
    if (combo < c.n(1)) {
      RemoveBuff(c.player, "50461");
      return false;
    }
    // Strength grows with the combo up to v(0): 0.01 * 30 would be 0.3, but a cap of 0.25 holds it
    // there.
    return Give(c.player, {"50461", 999, MathFp::min(c.v(2) * combo, c.v(0)), c.player});
  };
}

}  // namespace

void AddRewards(TriggerFuncs& f) {
  AddForHits(f);
  AddForKills(f);
  AddForOwnState(f);
  // The loop in AddForHits registers these two names without a buff list, so it is supplied here;
  // a name added to that loop needs its own line.
  f.Spawn("tr5113", "buff 51131");
  f.Spawn("tr5118", "buff 51181");
}

}  // namespace zarn
