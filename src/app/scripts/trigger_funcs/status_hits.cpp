/*
 * Registers passives that react to a hit by looking at its circumstances: a status on the one who
 * is hit, health, the side, or the distance. Most are a single chain of conditions with Give at
 * the end, so the buff is given only if all before it holds, and the result tells whether that
 * happened. Functions that differ only in names and numbers come from small tables that are walked
 * in a loop. A few don't stop at buffs: they scale the hit itself, give MP or count hits in the
 * params of the player.
 */
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {
namespace {

// The short duration that many buffs here share. Those that last longer take theirs from the
// values of the passive.
constexpr Fp moment = Fp::Point05;

// Only the horizontal distance counts, and exactly 6 isn't far enough.
bool StrikesFromAfar(const TriggerCall& c) { return MathFp::abs(c.target->PositionFp().x - c.player->PositionFp().x) > 6; }

// Health as a share, where One is full. The limits in the values of the passives are shares too.
Fp HealthOf(const Ptr<ActorBase>& actor) { return actor->Attr->HPR(); }

// A buff for one of both when the one who is hit has a status.
void AddStatusRows(TriggerFuncs& f) {
  struct Row {
    const char *name, *status, *buff;
    Fp dur;
    int sign;  // of "v0", the strength
    // When set, the buff goes to the player, though the status is still looked for on the target.
    bool own = false;
  };
  for (const Row& row : {Row{"tr1002", "elec", "10021", moment, 1},
                         {"tr1008", "blood", "10081", moment, 1, true},
                         {"tr1050", "elec", "10501", .1_fp, -1},
                         {"tr1051", "elec", "10511", .1_fp, -1},
                         {"tr1060", "blood", "10601", moment, 1, true},
                         {"tr1101", "slow", "11011", moment, 1},
                         {"tr1102", "slow", "11021", .1_fp, -1},
                         {"tr1103", "slow", "11031", .1_fp, -1},
                         {"tr1121", "poison", "11211", moment, 1},
                         {"tr1128", "stun", "11281", moment, 1}}) {
    // The row is captured by copy, because the function stays in the table after the loop is over.
    f[row.name] = [row](TriggerCall& c) {
      // The explicit conversion gives both branches the same pointer type.
      const Ptr<ActorBase> to = row.own ? Ptr<ActorBase>(c.player) : c.target;
      // A row with the sign -1 turns a "v0" of 0.2 into a strength of -0.2.
      return HasBuffTag(c.target, row.status) && Give(to, {row.buff, row.dur, c.v(0) * row.sign});
    };
  }
  f["tr1015"] = [](TriggerCall& c) { return HasBuffTag(c.foe, "blood") && Give(c.foe, {"10151", moment, c.v(0)}); };
}

void AddHealthRows(TriggerFuncs& f) {
  f["tr1010"] = [](TriggerCall& c) {
    // The small tolerance lets a share of 0.99995 still count as full health.
    return HealthOf(c.target) >= Fp::One - Fp::Point0001 && Give(c.target, {"10061", c.v(1), c.v(0)});
  };
  for (const auto& [name, buff] : {std::pair{"tr1035", "10351"}, {"tr1036", "10361"}, {"tr1045", "10451"}}) {
    f[name] = [buff](TriggerCall& c) { return HealthOf(c.target) > c.v(0) && Give(c.player, {buff, moment, c.v(1)}); };
  }
  f["tr1131"] = [](TriggerCall& c) { return c.foe && HealthOf(c.foe) < c.v(0) && Give(c.foe, {"10571", moment, c.v(1)}); };
  f["tr1067"] = [](TriggerCall& c) {
    const Ptr<PlayerObj> attacker = AsPlayer(c.attacker);
    // The condition is the owner's own health, but the buff goes to the attacker, and only if that
    // is a player object.
    return HealthOf(c.player) <= c.v(0) && attacker && Give(attacker, {"10001", c.v(2), c.v(1)});
  };
}

void AddBackRows(TriggerFuncs& f) {
  // The same value is the duration of the buff and the pause. If the buff can't be given, no pause
  // begins.
  f["tr1012"] = [](TriggerCall& c) { return StrikesFromBehind(c) && Give(c.player, {"10121", c.v(0)}) && c.Rest(c.v(0)); };
  f["tr1013"] = [](TriggerCall& c) {
    if (!StrikesFromBehind(c)) return false;
    const Fp own = c.v(2);
    // The second buff depends on the first: if the target doesn't get its one, the player gets
    // none either.
    return Give(c.target, {"10131", c.v(1), c.v(0)}) && Give(c.player, {"10131_self", moment, own});
  };
  f["tr1014"] = [](TriggerCall& c) { return StrikesFromBehind(c) && Give(c.target, {"10141", moment, -c.v(0)}); };
  f["tr1055"] = [](TriggerCall& c) { return StrikesFromBehind(c) && Give(c.player, {"10551", moment, c.v(0)}); };
  f["tr1056"] = [](TriggerCall& c) { return StrikesFromBehind(c) && Give(c.player, {"10561", moment, c.v(0)}); };
  for (const auto& [name, buff] : {std::pair{"tr1059", "10591"}, {"tr1184", "11841"}}) {
    f[name] = [buff](TriggerCall& c) {
      // This must come before the test for the back, which reads the target's position and
      // direction.
      if (!c.target) return true;
      if (!StrikesFromBehind(c)) return false;
      // The place is read before the buff is added, so the effect appears where the target stood
      // at the hit.
      const Fp2 at = c.target->PositionFp();
      AddBuff(c.target, {buff, moment, c.v(0)});
      // The facing, used as horizontal scale, mirrors the effect to the player's side.
      SceneEffect("Hit/buff_656", at, {c.player->DirFp(), 1});
      return true;
    };
  }
  // This is a pure condition that gives nothing. It looks only at where the player stands, not at
  // the face of the hit as the others here do.
  f["tr1037"] = [](TriggerCall& c) { return c.dead && IsBehind(c, c.dead); };
}

void AddDistanceRows(TriggerFuncs& f) {
  f["tr1028"] = [](TriggerCall& c) {
    if (!StrikesFromAfar(c)) return false;
    ParamSet& params = ParamsOf(c.player);
    // The count is kept in the params of the player, so it lives on from one hit to the next.
    params.Set("LongRangeHitCount", params.GetI("LongRangeHitCount") + 1);
    return true;
  };
  f["tr1062"] = [](TriggerCall& c) {
    if (!StrikesFromAfar(c)) return false;
    const Fp own = c.v(2);
    return Give(c.target, {"10621", c.v(1), c.v(0)}) && Give(c.player, {"10621_self", moment, own});
  };
  f["tr1063"] = [](TriggerCall& c) { return StrikesFromAfar(c) && Give(c.target, {"10631", moment, c.v(0)}); };
  f["tr1064"] = [](TriggerCall& c) { return StrikesFromAfar(c) && Give(c.player, {"10641_self", moment, c.v(0)}); };
  f["tr1133"] = [](TriggerCall& c) { return StrikesFromAfar(c) && Give(c.target, {"11331", moment, -c.v(0)}); };
}

// What breaks the shield of a healthy one loses some of its strength, and more comes through without a shield.
bool PierceShield(TriggerCall& c) {
  if (!c.foe || HealthOf(c.foe) <= c.v(0)) return false;
  const Fp factor = Fp::One + c.v(1), shield = c.foe->Attr->Shield(), damage = c.hit->DamageTotal();
  // Without a shield the whole hit grows by the factor.
  if (shield <= Fp::Zero) return ScaleDamage(c.hit, factor);
  // Only what goes beyond the shield is divided by the factor. With a damage of 100, a shield of
  // 50 and a factor of 2 it is 25 + 50 = 75, so the hit is scaled by 0.75. A hit that doesn't
  // reach the shield's amount stays as it is.
  if (damage >= shield && damage > Fp::Zero) ScaleDamage(c.hit, ((damage - shield) / factor + shield) / damage);
  return false;
}

}  // namespace

void AddStatusHits(TriggerFuncs& f) {
  AddStatusRows(f);
  AddHealthRows(f);
  AddBackRows(f);
  AddDistanceRows(f);
  f["tr1093"] = [](TriggerCall& c) {
    if (!c.target) return false;
    const TriggerRef more = c.player->TriggerMgr->FindTrigger(10961, false);
    // Trigger 10961 is optional and raises the strength by its share: with v1 = 10 and 0.5 from
    // it, the strength is 15.
    return Give(c.target, {"10001", c.v(0), c.v(1) * (Fp::One + (more ? more.v(0) : Fp::Zero))});
  };
  f("tr1317", "buff 2107_start") = [](TriggerCall& c) { return Give(c.target, {"2107_start", c.v(1), 1, c.player}); };
  f("tr1308", "buff 13081") = [](TriggerCall& c) {
    // The strength follows the damage of this hit: 200 damage and v2 = 0.1 give 20.
    return Give(c.player, {"13081", c.v(1), c.hit->DamageTotal() * c.v(2), c.player});
  };
  f("tr1100", "buff 2102, buff 22341") = [](TriggerCall& c) {
    if (c.foe) ActorFuncUtils::AddBuffSlow(c.player, c.foe, c.v(0), c.v(1));
    return static_cast<bool>(c.foe);
  };
  f["tr1057"] = PierceShield;
  f("tr1058", "buff 2408, effect Common/portal_206_01") = [](TriggerCall& c) {
    const int group = c.hit->SkillGroup();
    if (group == 1 || c.hit->DamageType != ActorCriticalDamageType::Critical) return false;
    // The value is a share of 100, so 0.05 gives 5 MP.
    c.player->Attr->ChangeMPBy(c.v(0) * 100, group);
    return c.Rest(c.v(1));
  };
  // These two functions are made in the loop of AddBackRows, which doesn't name the effect they
  // show, so it is declared here.
  f.Spawn("tr1059", "effect Hit/buff_656");
  f.Spawn("tr1184", "effect Hit/buff_656");
}

}  // namespace zarn
