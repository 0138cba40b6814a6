/*
 * Registers the poison handlers: those set off by hits, those set off by a death, and those that
 * release bombs, pools, drops, slimes or a dragon. AddPoison calls the two group functions and
 * then adds the rest itself. Handlers read their values from the TriggerCall by index, and the
 * same index can mean different things in two handlers. Shared helpers do the work where handlers
 * differ only in the poison applied or the cooldown that follows.
 */
#include "app/battle/actor/actor_util.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {
namespace {

using Utils = ActorFuncUtils;

// ---- Hits

bool HitMoreWithEachStatus(TriggerCall& c) {
  if (!c.foe) return true;
  int count = 0;
  // Each tag found on the foe adds one, so the count runs from 0 to 10.
  for (const char* status : {"elec", "ice", "slow", "fire", "poison", "blood", "dark", "light", "stun", "paralysis"}) {
    count += HasBuffTag(c.foe, status);
  }
  const int group = c.hit->SkillGroup();
  if (group < 1 || group > 10 || count < 1) return false;
  // The buff goes on the player, not the foe, and lasts only 0.05. With three statuses, a cap n(1)
  // of 2 and v(0) of 0.1, its strength is 0.1 * 2 = 0.2.
  return Give(c.player, {"33281", Fp::Point05, c.v(0) * MathFp::min(count, c.n(1)), c.player});
}

void AddPoisonousHits(TriggerFuncs& f) {
  f("tr3301", "buff 1126, buff 33401") = [](TriggerCall& c) {
    // Poison needs a foe, but the result depends on the target, so a target that yields no foe
    // still returns true.
    if (c.foe) Utils::AddBuffDelayPoison(c.player, c.foe, c.v(0), c.v(1));
    return static_cast<bool>(c.target);
  };
  f("tr3348", "buff 1126, buff 33401") = [](TriggerCall& c) {
    // The arguments come from v(1) and v(0), the reverse of tr3301, so the value rows of the two
    // can't be swapped.
    if (c.foe) Utils::AddBuffDelayPoison(c.player, c.foe, c.v(1), c.v(0));
    return false;
  };
  f("tr3355", "buff 33551_Stack") = [](TriggerCall& c) {
    return c.target && !HasTag(c.target, "Stuff") && Give(c.target, {"33551_Stack", 99, 1, c.player});
  };
  f("tr3336", "buff 33361, bullet 800005") = [](TriggerCall& c) {
    if (!Counts(c.hit)) return false;
    Utils::CreateDuWu(c.player, Center(c.player), c.v(1), c.v(2));
    return true;
  };
  f("tr3359", "buff 33361, bullet 800005") = [](TriggerCall& c) {
    if (!Counts(c.hit)) return false;
    Utils::CreateDuWuNew(c.player, Center(c.player), c.v(0), c.v(2), c.v(1));
    return true;
  };
  f("tr3361", "buff 32431, buff 33171_end, bullet 800005") = [](TriggerCall& c) {
    if (!Counts(c.hit)) return false;
    Utils::CreateDuHuanNew(c.player, Center(c.player), c.v(0), c.v(2), c.v(1));
    return true;
  };
  f["tr3328"] = HitMoreWithEachStatus;
  // MarkPair is negated here: its success makes the handler return false.
  f["tr3317"] = [](TriggerCall& c) { return c.foe && AsPlayer(RootOf(c.player)) && !MarkPair(c, "33171", "33171_target"); };
  f["tr3356"] = [](TriggerCall& c) {
    if (!c.foe || !AsPlayer(RootOf(c.player))) return false;
    // The result is inverted as in tr3317. Only a successful MarkPair goes on to the shared
    // cooldown, and it still ends in false.
    if (!MarkPair(c, "33561", "33561_target")) return true;
    RestShared(c, c.v(3), 9001);
    return false;
  };
}

// ---- Victims

template <class Poison> bool SpreadFromVictim(const TriggerCall& c, Poison poison) {
  // Runs the given poison on each player object near a poisoned victim. The callable is used
  // before this returns and isn't kept, so callers may capture their TriggerCall by reference.
  if (!HasBuffTag(c.dead, "poison")) return false;
  SceneEffect("Benediction/Poison/venom_poison_007", Center(c.dead), {1, 1}, 0, 1);
  const Fp reach = c.v(2);
  // The scan starts from the dead actor, so the ally filter picks the victim's own side, not the
  // player's.
  const auto& others = ScanAll(c.dead, {Box(reach, reach), ActorTargetSort::Default, ActorTargetFactionFilter::ally});
  for (const auto& other : others) {
    if (const Ptr<PlayerObj> victim = AsPlayer(other)) poison(victim);
  }
  return ClearBody(c.dead);
}

void AddVictims(TriggerFuncs& f) {
  f("tr3309", "buff 1126, buff 33401, bullet 800005, effect Benediction/Poison/venom_poison_007") = [](TriggerCall& c) {
    return SpreadFromVictim(c, [&](const auto& other) { Utils::AddBuffDelayPoison(c.player, other, c.v(0), c.v(1)); });
  };
  f("tr3358", "buff 1126, bullet 800005, effect Benediction/Poison/venom_poison_007") = [](TriggerCall& c) {
    return SpreadFromVictim(c, [&](const auto& other) { Utils::AddBuffKillPoison(c.player, other, c.v(0), c.v(2), 0); });
  };
  f("tr3320", "buff 33201") = [](TriggerCall& c) {
    if (!c.dead) return true;
    if (!HasBuffTag(c.dead, "poison")) return false;
    // The stack limit travels with the buff as OverrideMaxStack, which lets the row's n(1) set it.
    AddStatus(c.player, {"33201", c.v(2), c.v(0), c.player, 1, MakeParams({{"OverrideMaxStack", c.n(1)}})}, true);
    return false;
  };
  f("tr3353", "buff 33221, bullet 800005") = [](TriggerCall& c) {
    // The victim must have been burning, although what is thrown is a poison bomb.
    if (HasBuffTag(c.dead, "fire")) Utils::CreateDuDan(c.player, Center(c.dead), c.v(0), 0, 0, 0);
  };
  f("tr3352", "buff 24771, buff 33251, buff 33361, bullet 800005") = [](TriggerCall& c) {
    if (HasBuffTag(c.dead, "fire")) Utils::CreateDuYe(c.player, OnGround(Center(c.dead)), c.v(0), c.n(1));
  };
}

// ---- Bombs, pools, slimes

bool ThrowBomb(const TriggerCall& c) {
  // Returning true lets tr3322 chain its shared cooldown, while tr3331 throws without one.
  Utils::CreateDuDan(c.player, Center(c.player), c.v(0), 0, 0, 0);
  return true;
}
// Reads v(2) and n(3) for both tr3327 and tr3364, so their rows must agree on those positions.
// Only tr3364 adds a cooldown, from v(4).
bool SpillPool(const TriggerCall& c) {
  Utils::CreateDuYe(c.player, OnGround(Center(c.player)), c.v(2), c.n(3));
  return true;
}

bool ShedDrops(TriggerCall& c) {
  const int count = c.n(4);
  const Fp damage = c.v(3);
  for (int i = 0; i < count; ++i) {
    // The drops fan out in a circle by whole degrees: 5 drops go at 0, 72, 144, 216 and 288. The
    // division truncates, so 7 drops step by 51 and leave a gap of 54 at the end. A count of zero
    // never reaches the division.
    const Ptr<BulletObj> drop =
        Shoot(c.player, {800005, "duye", Center(c.player), ActorUtil::Angle2DeltaPos(i * (360 / count)), damage});
    ParamsOf(drop).Set("fromTrg", 33031);
  }
  return true;
}

bool SendSlime(TriggerCall& c) {
  Scan near{Box(5, 2), ActorTargetSort::Random, ActorTargetFactionFilter::enemy, Vulnerable()};
  near.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  // The enemy found is only a condition. The slime starts at the player's position and takes the
  // player's facing, whichever enemy was picked.
  if (!ScanOne(c.player, near)) return false;
  const Fp cd = c.v(2);
  Utils::CreateSlm(c.player, c.player->PositionFp(), {c.player->DirFp(), 0}, c.v(1), 0);
  return c.Rest(cd);
}

}  // namespace

void AddPoison(TriggerFuncs& f) {
  AddPoisonousHits(f);
  AddVictims(f);
  f("tr3322", "buff 33221, bullet 800005") = [](TriggerCall& c) { return ThrowBomb(c) && RestShared(c, c.v(1)); };
  f("tr3331", "buff 33221, bullet 800005") = [](TriggerCall& c) { return ThrowBomb(c); };
  f("tr3327", "buff 24771, buff 33251, buff 33361, bullet 800005") = [](TriggerCall& c) { return SpillPool(c); };
  f("tr3364", "buff 24771, buff 33251, buff 33361, bullet 800005") = [](TriggerCall& c) {
    return SpillPool(c) && RestShared(c, c.v(4), 9001);
  };
  f("tr3304", "buff 33041, buff 33041_count, buff 33211, bullet 800005") = SendSlime;
  f("tr3303", "bullet 800005") = ShedDrops;
  f("tr3366", "buff poison_dragon, buff timer, bullet 8000051") = [](TriggerCall& c) {
    Fp damage = c.v(0);
    // These bonuses are added as flat amounts, not as a fraction: 100 with bonuses of 10 and 5
    // becomes 115. Trigger 3370 counts twice, here and, through its value at index 1, in the next
    // argument.
    for (const int family : {3367, 3368, 3369, 3370}) damage += Bonus(c.player, family);
    Utils::CreatePoisonDragon(c.player, damage, c.v(1) + Bonus(c.player, 3370, 1), c.n(2));
    return false;
  };
  // Tables name them, and scripts needn't be asked for them.
  f("tr3330", "buff 24771, buff 33251, buff 33361, bullet 800005") = [](TriggerCall&) { return true; };
  f("tr3360", "buff 33601, effect Benediction/Poison/venom_poison_boom_002") = [](TriggerCall&) { return false; };
}

}  // namespace zarn
