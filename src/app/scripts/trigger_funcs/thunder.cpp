/*
 * Registers the thunder passives: lightning that leaps between targets, bolts from the sky, the
 * "elec" status and what builds on it, and balls, a cloud and a totem. Small helpers such as Leap,
 * Strike and Bolt return true, so they fit into chains where guards come first and a pause may
 * follow. Many chains end in a fixed false, so they report no success even after they acted.
 * "elec" links the groups: some passives put it on a foe, others search for those who have it. One
 * passive also keeps a count in the params of the player between its firings.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {
namespace {

constexpr int electricity = 3;  // the series of these blessings

// ---- Lightning that leaps from one to the next

bool Leap(const TriggerCall& c, int jumps = 2, int damage = 3) {
  // Both jumps and damage are indices into the values of the passive, not amounts: Leap(c, 1, 0)
  // reads the jumps from index 1 and the damage from index 0. The foe must be there, so callers
  // test it first.
  ActorFuncUtils::CreateShandianlian(c.player, Center(c.foe), c.foe, c.n(jumps), c.v(damage));
  return true;
}

void AddLeaps(TriggerFuncs& f) {
  // The trailing false lets the lightning leap but reports no success.
  f("tr2104", "bullet 800002") = [](TriggerCall& c) { return c.foe && Leap(c) && false; };
  f("tr2109", "bullet 800002") = [](TriggerCall& c) { return HasBuffTag(c.foe, "elec") && Leap(c) && false; };
  // The lightning comes with each n-th success: for 3, with the third and the sixth. Skipped
  // firings return true as well, because Succeeds counts successes and a false would not be one.
  f("tr2113", "bullet 800002") = [](TriggerCall& c) { return !c.foe || !Succeeds(c, c.n(0)) || Leap(c); };
  f("tr2114", "bullet 800002") = [](TriggerCall& c) { return !c.foe || Leap(c); };
  // Unlike the passive "tr2113", a firing without a foe returns false here.
  f("tr2156", "bullet 800002") = [](TriggerCall& c) { return c.foe && (!Succeeds(c, c.n(0)) || Leap(c)); };
  // The pause can be replaced by talent 9001 rather than by the default one. Without a foe no
  // pause begins.
  f("tr2157", "bullet 800002") = [](TriggerCall& c) { return !c.foe || (Leap(c, 1, 0) && RestShared(c, c.v(2), 9001)); };
  f("tr2161", "bullet 800002") = [](TriggerCall& c) { return !c.foe || Leap(c, 1, 0); };
  f("tr2128", "bullet 800002") = [](TriggerCall& c) {
    if (!Hurts(c.hit)) return true;
    // The lightning starts at the player and goes back to the one at the root of the attack.
    ActorFuncUtils::CreateShandianlian(c.player, Center(c.player), AsPlayer(RootOf(c.attacker)), c.n(2), c.v(3));
    return c.Rest(c.v(1));
  };
}

// ---- Bolts from the sky

bool Strike(const TriggerCall& c, Fp2 place, int trigger, bool isWarned) {
  // The place is moved onto the ground first, so callers may pass the position of somebody in the
  // air. Index 0 is taken here for all callers, whose own values start at 1.
  ActorFuncUtils::CreateLuolei(c.player, OnGround(place), c.v(0), nullptr, trigger, isWarned);
  return true;
}

bool StrikeSomewhere(TriggerCall& c) {
  const Fp width = c.v(1);
  const Ptr<ActorBase> enemy = ScanOne(c.player, {Box(width, c.v(2)), ActorTargetSort::Random});
  // This number is drawn even if an enemy was found and it isn't needed. Drawing it only in the
  // other case would change how many numbers a call takes from Random01.
  const Fp draw = BattleUtils::Random01();
  const Fp2 own = c.player->PositionFp();
  // Without an enemy the bolt lands at random up to one width to either side: a width of 4 and a
  // draw of 0.75 give 2 to the right of the player.
  return Strike(c, enemy ? enemy->PositionFp() : Fp2{own.x + (draw - Fp::Point5) * 2 * width, own.y}, 21161, false);
}

// The common search for those with "elec". Callers choose the order and may still change the
// faction before they scan.
Scan Shocked(ActorTargetSort sort) {
  Scan scan{Box(20, 20), sort};
  scan.filter.ReqBuffTag = "elec";
  return scan;
}

// Shoots the bullet directly at the given place. It isn't moved to the ground here, so callers who
// want that use OnGround themselves.
bool Bolt(const TriggerCall& c, Fp2 place) {
  Shoot(c.player, {800002, "lei6", place, {1, 0}, c.v(0)});
  return true;
}

void AddStrikes(TriggerFuncs& f) {
  f("tr2115", "buff 21401, bullet 800002") = [](TriggerCall& c) {
    return Strike(c, c.player->PositionFp(), 2115, true) && RestShared(c, c.v(1));
  };
  f("tr2116", "buff 21401, bullet 800002") = StrikeSomewhere;
  f("tr2125", "buff 21401, bullet 800002") = [](TriggerCall& c) {
    return !c.foe || Strike(c, c.foe->PositionFp(), 2125, false);
  };
  f("tr2146", "buff 21401, bullet 800002") = [](TriggerCall& c) {
    return Counts(c.hit) && Strike(c, RootOf(c.attacker)->PositionFp(), 21461, true) && c.Rest(c.v(2));
  };
  f("tr2105", "bullet 800002") = [](TriggerCall& c) {
    const auto& found = ScanAll(c.player, Shocked(ActorTargetSort::Default));
    const int count = found.Count();
    // The test for 0 is needed besides the minimum: with a minimum of 0 an empty list would get
    // through to the index below.
    if (count == 0 || count < c.n(2)) return false;
    const Fp draw = BattleUtils::Random01();
    // The draw picks one of them evenly: 3 found and a draw of 0.5 give 1.5, which is index 1.
    return Bolt(c, found[static_cast<int32_t>(draw * count)]->PositionFp());
  };
  f("tr2106", "bullet 800002") = [](TriggerCall& c) {
    if (!HasBuffTag(c.dead, "elec")) return false;
    Scan scan = Shocked(ActorTargetSort::Random);
    // The scan runs from the dead one, so its allies are the enemies of the player.
    scan.faction = ActorTargetFactionFilter::ally;
    const Ptr<ActorBase> found = ScanOne(c.dead, scan);
    return found && Bolt(c, OnGround(found->PositionFp()));
  };
  f("tr2703", "bullet 800002") = [](TriggerCall& c) {
    const Ptr<ActorBase> found = ScanOne(c.player, Shocked(ActorTargetSort::Random));
    // Finding nobody counts as success here, while "tr2106" returns false for it.
    return !found || Bolt(c, OnGround(found->PositionFp()));
  };
}

// ---- Shocks, and what follows from them

void AddShocks(TriggerFuncs& f) {
  for (const char* name : {"tr2111", "tr2168"}) {
    f[name] = [](TriggerCall& c) {
      return c.foe && ActorFuncUtils::AddBuffElec(c.player, c.foe, c.v(1), c.v(2), 1) && false;
    };
  }
  f("tr2145", "buff 10001") = [](TriggerCall& c) {
    // A foe with no hit points left gets no shock.
    if (c.foe && c.foe->Attr->HP() > Fp::Zero) ActorFuncUtils::AddBuffElec(c.player, c.foe, c.v(0), c.v(1), 1);
    return false;
  };
  f["tr2129"] = [](TriggerCall& c) {
    return HasBuffTag(c.target, "elec") && Give(c.target, {"10021", Fp::Point05, c.v(0)});
  };
  f["tr2148"] = [](TriggerCall& c) {
    const int group = c.hit->SkillGroup();
    // Three conditions must meet: a skill group from 1 to 10, a boss as target, and then the buff
    // goes to the player.
    return group >= 1 && group <= 10 && HasTag(c.target, "Boss") && Give(c.player, {"21481", Fp::Point05, c.v(0), c.player});
  };
  f("tr2149", "buff 2100") = [](TriggerCall& c) {
    return c.foe && c.hit->DamageElement() == EAttrElementType::Thunder && Give(c.foe, {"2100", c.v(0), 1, c.player});
  };
  f("tr2150", "buff 21501_delay") = [](TriggerCall& c) {
    // Hits marked as counterattacks end here with success and without the buff.
    if (c.attacker->ExtParams && c.attacker->ExtParams->GetI("iscounterattack") == 1) return true;
    return c.hit->DamageElement() == EAttrElementType::Thunder && Give(c.target, {"21501_delay", c.v(2), 1, c.player});
  };
  f["tr2162"] = [](TriggerCall& c) { return RemoveBuff(c.foe, "10001"); };
  f("tr2167", "buff 21521") = [](TriggerCall& c) { return Give(c.foe, {"21521", c.v(0), 1, c.player}); };
  f["tr2143"] = [](TriggerCall& c) { return GiveForSeries(c, electricity, "21431"); };
}

// ---- Balls, clouds, totems

bool CircleBalls(TriggerCall& c) {
  const List<Ptr<BulletObj>> bullets = OwnBullets(c.player);
  for (const auto& ball : bullets) {
    // Balls from an earlier firing are destroyed first, so a new ring replaces the old one instead
    // of adding to it.
    if (ball->ActionMgr->CurrentActionName() == "dianqiu") ball->OnActionChangeToDestroy();
  }
  const TriggerRef more = Trigger(c.player, 2103);
  const int count = c.n(2) + (more ? more.n(0) : 0);
  const Fp damage = c.v(3);
  for (int i = 0; i < count; ++i) {
    const Ptr<BulletObj> ball = Shoot(c.player, {800002, "dianqiu", {}, {}, damage});
    // The balls are spread evenly over the circle: 4 of them start at 0, 0.5, 1 and 1.5. The
    // product begins with an Fp, so the division keeps its fraction. With a count of 0 the loop
    // never divides.
    StartCircle(ball, 2, Fp(2) * i / count);
  }
  return false;
}

// Some firings only count; then there are balls, if somebody is near.
bool BallsAfterCount(TriggerCall& c) {
  ParamSet& params = ParamsOf(c.player);
  const int count = params.GetI("skillCount_tr3101");
  // With n(3) = 4 the first three firings raise the count to 3, and the fourth goes on to the
  // balls.
  if (count < c.n(3) - 1) {
    params.Set("skillCount_tr3101", count + 1);
    // With trigger 2262 a firing that only counts still sends two spikes.
    if (const TriggerRef spikes = Trigger(c.player, 2262)) {
      const Fp damage = spikes.v(0);
      for (int i = 0; i < 2; ++i) ActorFuncUtils::CreateBingzhui(c.player, c.player->PositionFp(), damage, 2.4_fp, 2256);
    }
    return false;
  }
  Scan near{Box(2, 2), ActorTargetSort::Default, ActorTargetFactionFilter::enemy, Vulnerable()};
  near.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  // With nobody near, the count stays full, so the next firing tries again at once. It goes back
  // to 0 only after balls were made.
  if (ScanAll(c.player, near).empty()) return false;
  ActorFuncUtils::CreateDianqiu(c.player, c.n(2), c.v(1), c.v(0), "dianqiu", c.node, c.v(4));
  ParamsOf(c.player).Set("skillCount_tr3101", 0);
  return true;
}

bool PlaceTotem(TriggerCall& c) {
  Fp damage = c.v(0), dur = c.v(1), scale = 1;
  const int count = c.n(2);
  const Fp2 center = Center(c.player);
  // The totem stands one unit in front of the player, on the ground below that point.
  const Fp2 place = OnGround({center.x + c.player->DirFp(), center.y});
  damage += Bonus(c.player, 2171);
  dur += Bonus(c.player, 2171, 1);
  // Bonuses add up over the families: 10 at first, 2 from family 2171 and 3 from 2172 make 15.
  // Family 2174 adds to the damage and, with its second value, to the scale.
  for (const int family : {2172, 2173, 2174}) damage += Bonus(c.player, family);
  scale += Bonus(c.player, 2174, 1);
  ActorFuncUtils::CreateShandianTuteng(c.player, place, damage, dur, scale, count);
  return false;
}

}  // namespace

void AddThunder(TriggerFuncs& f) {
  AddLeaps(f);
  AddStrikes(f);
  AddShocks(f);
  f("tr2101", "bullet 800002") = CircleBalls;
  f("tr2117", "buff 21311, bullet 800002") = [](TriggerCall& c) {
    ActorFuncUtils::CreateDianqiu(c.player, c.n(2), c.v(1), c.v(0), "dianqiu", c.node, c.v(3));
    return false;
  };
  f("tr2130", "buff 21311, buff 3023_11, bullet 800002, bullet 800003") = BallsAfterCount;
  f("tr2154", "buff 21541, buff 22681, buff 24331, buff 24661, bullet 800002") = [](TriggerCall& c) {
    const Fp dur = c.v(1), cd = c.v(2);
    ActorFuncUtils::CreateLeiYun(c.player, At(c.player, ActorBindPos::Top) + Fp2{0, 2}, c.v(0), dur);
    c.Rest(cd, dur);
    return false;
  };
  f("tr2170", "buff delay_destroy_self_totem") = PlaceTotem;
  // The loop in AddShocks registers these two without naming the buff they need, so it is declared
  // here.
  f.Spawn("tr2111", "buff 10001");
  f.Spawn("tr2168", "buff 10001");
}

}  // namespace zarn
