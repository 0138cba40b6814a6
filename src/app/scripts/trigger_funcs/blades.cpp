/*
 * Fills the trigger table with the passives for wounds, swords, whirling blades, storms, balls and
 * knives. AddBlades is the entry: it calls AddWounds and AddSwords, then registers the larger
 * functions itself. A function gets a TriggerCall, reads the passive's numbers through c.v and
 * c.n, and acts through buffs, bullets or ActorFuncUtils. Its result does not simply say whether
 * it acted, as some return false after shooting. Counters and the kept portal live on the player,
 * so they last from one firing to the next.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {
namespace {

// Gives the searches for close enemies the same filter, so that they differ in the size of the box
// and nothing else.
Scan NearbyWhole(Fp x, Fp y) {
  Scan scan{Box(x, y), ActorTargetSort::Default, ActorTargetFactionFilter::enemy, Vulnerable()};
  scan.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  return scan;
}

// ---- Hits on somebody with a status

void AddWounds(TriggerFuncs& f) {
  // The functions capture by copy, because the loop's variables are gone when a hit calls them
  // later.
  for (const auto& [name, status, buff] : {std::tuple{"tr3005", "poison", "30051"}, {"tr3006", "slow", "30061"}}) {
    f[name] = [status, buff](TriggerCall& c) {
      // The buff's strength is a share of the hit: 200 damage with v(0) 0.15 gives 30.
      return HasBuffTag(c.target, status) && Give(c.target, {buff, Fp::Point1, c.hit->DamageTotal() * c.v(0), c.player});
    };
  }
  for (const auto& [name, status, element] :
       {std::tuple{"tr3104", "elec", EAttrElementType::Thunder}, {"tr3105", "fire", EAttrElementType::Fire}}) {
    f[name] = [status, element](TriggerCall& c) {
      if (!HasBuffTag(c.target, status)) return false;
      // The extra damage is scaled by the ratio for its own element, whatever the hit was: 200
      // damage, v(0) 0.3 and a ratio of 1.5 make 90.
      const Fp ratio = BattleUtils::GetElementDamageRatio(c.player, c.target, element);
      BattleUtils::ActorDirectDamage(c.player, c.target, c.hit->DamageTotal() * c.v(0) * ratio, element);
      return true;
    };
  }
  f["tr3208"] = [](TriggerCall& c) {
    return FindBuff(c.target, "1118") && Give(c.target, {"32081", Fp::Point05, -c.v(0), c.player});
  };
  f["tr3235"] = [](TriggerCall& c) {
    return HasBuffTag(c.target, "blood") && Give(c.target, {"32351", Fp::Point05, -c.v(0), c.player});
  };
  f["tr3209"] = [](TriggerCall& c) {
    return c.target && c.target->Attr->HPR() < c.v(1) && Give(c.target, {"32091", Fp::Point05, -c.v(0), c.player});
  };
  f["tr3219"] = [](TriggerCall& c) {
    const Ptr<Buff> blood = c.target->BuffMgr ? c.target->BuffMgr->FindByTagMask(Buff::TagMaskByTagName("blood")) : nullptr;
    // Counts layers from the threshold upward, the threshold itself included. With v(1) 3, five
    // layers count as 3, three as 1, and two as 0, which gives no buff. Somebody without a buff
    // manager or without blood has zero layers and falls below it too.
    const Fp layers = (blood ? blood->StackOrCoexistLayerCount() : 0) - (c.v(1) - 1);
    return layers > Fp::Zero && Give(c.target, {"32191", Fp::Point05, -c.v(0) * layers, c.player});
  };
  f("tr3201", "buff 1118, buff 32201_count") = [](TriggerCall& c) {
    // The blood goes to the foe, while the result depends on the target alone.
    if (c.foe) ActorFuncUtils::AddBuffBlood(c.player, c.foe, c.v(0), c.v(1));
    return static_cast<bool>(c.target);
  };
  f["tr3263"] = [](TriggerCall& c) {
    if (!HasBuffTag(c.foe, "blood")) return false;
    // Must follow the check for blood above, so that a foe who fails it keeps its buffs.
    RemoveBuff(c.foe, "32201");
    // The addition from 3233 counts four times and comes before both factors, which multiply each
    // other. With v(0) 10, 3233 at 2, 3232 at 0.5 and 3265 at 0.2, this is 18 * 1.5 * 1.2 = 32.4.
    const Fp strength =
        (c.v(0) + 4 * Bonus(c.player, 3233, 2)) * (Fp::One + Bonus(c.player, 3232)) * (Fp::One + Bonus(c.player, 3265, 1));
    return Give(c.foe, {"32551", Fp::Point1, strength, c.player});
  };
  // The foe is tested first, so no pair is marked without one. The result is the opposite of what
  // MarkPair reports.
  f["tr3242"] = [](TriggerCall& c) { return c.foe && !MarkPair(c, "32421", "32421_target"); };
  f("tr3215", "buff 32151") = [](TriggerCall& c) {
    const bool isWeak = c.player->Attr->HPR() <= c.v(1);
    // Above the health limit the buff is still given, with strength zero, instead of being
    // withheld. Health exactly at the limit counts as weak.
    return c.GiveOwn(c.player, {"32151", 999, isWeak ? c.v(0) : Fp::Zero, c.player});
  };
  f("tr3239", "buff 32391") = [](TriggerCall& c) {
    return c.player->Attr->HPR() >= c.v(1) && Give(c.player, {"32391", 1, c.v(0), c.player});
  };
}

// ---- Swords, rings of blades, storms

bool Ring(const TriggerCall& c, int trigger) {
  ActorFuncUtils::CreateRenHuan(c.player, Center(c.player), c.v(0), nullptr, trigger);
  return true;
}
// Returns true, as Ring does, so that the table below can join it with && to a condition before it
// or a rest after it.
bool Storm(const TriggerCall& c, Fp dur) {
  ActorFuncUtils::CreateFengBao(c.player, Center(c.player), c.v(0), dur);
  return true;
}

// Makes one ring per enemy found, though the rings are centered on the player. An enemy still in
// its "born" action ends the loop, so those after it in the list give no ring; the result stays
// true because somebody was found.
bool RingForEachNearby(TriggerCall& c) {
  if (Trigger(c.player, 3205)) c.Rest(99999999);
  const Fp cd = c.v(1);
  const bool isWide = static_cast<bool>(Trigger(c.player, 3251));
  const auto& found = ScanAll(c.player, isWide ? NearbyWhole(2.3_fp, 1.5_fp) : NearbyWhole(1.65_fp, 1));
  for (const auto& enemy : found) {
    if (enemy->ActionMgr->CurrentActionName() == "born") break;
    Ring(c, 32431);
    c.Rest(cd);
  }
  return !found.empty();
}

// Blades that whirl one after another.
bool Whirl(const TriggerCall& c, int more) {
  // Zero for more means that no other passive adds blades, as for tr3240.
  const TriggerRef extra = more != 0 ? Trigger(c.player, more) : TriggerRef();
  const int count = c.n(1) + (extra ? extra.n(0) : 0);
  const Fp damage = c.v(0), cd = c.v(2);
  // The blades are scheduled now, half a second apart, with their damage fixed at this moment.
  // With n(1) 3 and 2 extra, five start at 0, 0.5, 1, 1.5 and 2 seconds.
  for (int i = 0; i < count; ++i) Later(c.player, Fp::Point5 * i, "CreateXuanRen", {{"dam", damage}});
  return c.Rest(cd);
}

bool DashBlade(TriggerCall& c) {
  const TriggerRef larger = Trigger(c.player, 3207), farther = Trigger(c.player, 3224);
  Fp damage = c.v(0), scale = c.v(1);
  if (larger) {
    scale = scale * (Fp::One + larger.v(1));
    damage = damage * (Fp::One + larger.v(0));
  }
  // Added after the factor of 3207, so it is not enlarged by it: 100 damage with 0.2 and then 30
  // gives 150.
  if (farther) damage += farther.v(0);
  const Ptr<BulletObj> blade = Shoot(c.player, {800009, "daorenchongci", HitCenter(c.player), {}, damage});
  blade->TargetMgr->SetTarget(c.player);
  blade->SetScale(scale);
  // The distance is time times speed, so 3224 lengthens the flight from 4.5 to 16. The buff at the
  // end gets the same time as the motion; keep the two equal.
  const Fp time = farther ? 2 : 1, speed = farther ? 8 : 4.5_fp;
  StartMotion(blade, {AddMotionType::Linear, {time * speed, 0}, time});
  return Give(blade, {"32041", time, 1, c.player});
}

void AddSwords(TriggerFuncs& f) {
  f("tr3225", "bullet 800009") = [](TriggerCall& c) {
    const Fp dir = c.player->DirFp();
    // Starts half a unit behind the player and flies forward: from x 10 facing right, it begins at
    // 9.5.
    ActorFuncUtils::CreateFeiJian(c.player, {c.player->PositionFp().x - Fp::Point5 * dir, Center(c.player).y}, {dir, 0},
                                  c.v(0), 0);
    RestShared(c, c.v(1));
    return false;
  };
  f("tr3259", "bullet 800009") = [](TriggerCall& c) {
    const Fp dir = c.player->DirFp();
    // The reverse of tr3225: the sword starts 7 units ahead and flies back toward the player, from
    // x 17 if the player's center is at 10.
    ActorFuncUtils::CreateFeiJian(c.player, Center(c.player) + Fp2{7 * dir, 0}, {-dir, 0}, c.v(0), 1);
    return false;
  };
  f("tr3237", "bullet 800009") = [](TriggerCall& c) {
    // No hit, a hit of 1 damage or less, or a player without health makes no ring and starts no
    // rest, yet still returns true.
    if (!c.hit || c.hit->DamageTotal() <= Fp::One || c.player->Attr->HP() <= Fp::Zero) return true;
    return Ring(c, 32371) && c.Rest(c.v(1));
  };
  f("tr3241", "buff 32411, buff 32411_count, bullet 800009") = [](TriggerCall& c) {
    // Returns true with or without a ring; Succeeds decides whether one is made.
    return !Succeeds(c, c.n(1)) || Ring(c, 32411);
  };
  f("tr3266", "bullet 800009") = [](TriggerCall& c) { return Counts(c.hit) && Ring(c, 32661); };
  f("tr3243", "bullet 800009") = RingForEachNearby;
  // The storms differ in where their duration stands: v(2) here and in tr3245, v(1) in tr3254 and
  // tr3264. In tr3264 v(2) is the shared rest instead.
  f("tr3244", "buff 1204, buff 32441_end, bullet 800009") = [](TriggerCall& c) { return Storm(c, c.v(2)); };
  f("tr3254", "buff 1204, buff 32441_end, bullet 800009") = [](TriggerCall& c) { return Storm(c, c.v(1)); };
  f("tr3245", "buff 1204, buff 32441_end, bullet 800009") = [](TriggerCall& c) { return Counts(c.hit) && Storm(c, c.v(2)); };
  f("tr3264", "buff 1204, buff 32441_end, bullet 800009") = [](TriggerCall& c) {
    return Storm(c, c.v(1)) && RestShared(c, c.v(2), 9001);
  };
  f["tr3205"] = [](TriggerCall& c) { return !ScanAll(c.player, NearbyWhole(5, 5)).empty() && Whirl(c, 3253); };
  f["tr3240"] = [](TriggerCall& c) { return Whirl(c, 0); };
  f("tr3204", "buff 32041, bullet 3505, bullet 800009") = DashBlade;
}

// ---- Balls above and around the hero

// Whether this firing only counts; the n-th one begins anew.
bool OnlyCounts(const TriggerCall& c, const char* counter, int n) {
  ParamSet& params = ParamsOf(c.player);
  const int count = params.GetI(counter);
  // With n 3 the counter goes 0, 1, 2: two firings just count, the third sets it back to 0 and
  // acts. An n of 1 or less acts at once.
  const bool isEarly = count < n - 1;
  params.Set(counter, isEarly ? count + 1 : 0);
  return isEarly;
}

template <class Test> void EndBullets(const Ptr<PlayerObj>& caster, const Test& test) {
  const List<Ptr<BulletObj>> bullets = OwnBullets(caster);
  for (const auto& bullet : bullets) {
    if (test(bullet)) bullet->OnActionChangeToDestroy();
  }
}

bool ShootBall(TriggerCall& c) {
  // Counts before anything else, so an early firing leaves the present ball alone.
  if (OnlyCounts(c, "skillCount_tr3001", c.n(4))) return false;
  EndBullets(c.player, [](const auto& bullet) { return bullet->ActionMgr->CurrentActionName() == "sheqiu"; });
  // The bonus shortens the time by division: 2 seconds with a bonus of 0.25 become 1.6, and no
  // bonus above zero brings it down to zero.
  const Fp dur = c.v(1) / (Fp::One + Bonus(c.player, 3002)), own = c.v(0);
  const Ptr<BulletObj> ball = Shoot(c.player, {800007, "sheqiu", c.player->PositionFp() + Fp2{0, 2.5_fp}, {}, c.v(2)});
  ball->TargetMgr->SetTarget(c.player);
  ParamsOf(ball).Set("NoStageClear", 1);
  // The count of attacks is stored on the player, not the ball, so it has to be reset for the new
  // one.
  ParamsOf(c.player).Set("ShootBulletAttackTimes", 0);
  AddBuff(ball, {"30011_attack", dur, 1, c.player});
  AddBuff(c.player, {"30011", own, 1, c.player});
  return false;
}

bool CircleWithBalls(TriggerCall& c) {
  if (OnlyCounts(c, "skillCount_tr3101", c.n(3))) return false;
  // Compares the base id because the action name varies with the passives below; by name, a ring
  // of another kind would be left over.
  EndBullets(c.player, [](const auto& bullet) { return bullet->BaseID() == 800008; });
  const TriggerRef more = Trigger(c.player, 3102);
  const int count = c.n(2) + (more ? more.n(0) : 0);
  const Fp dur = c.v(0) * (Fp::One + Bonus(c.player, 3103)), damage = c.v(1);
  // Fire wins when the player has both 3105 and 3104.
  const char* action = Trigger(c.player, 3105) ? "huoqiu" : Trigger(c.player, 3104) ? "dianqiu" : "raoqiu";
  for (int i = 0; i < count; ++i) {
    const Ptr<BulletObj> ball = Shoot(c.player, {800008, action, {}, {}, damage});
    // Multiplying as Fp keeps the fractions that whole numbers would lose. Four balls get 0.75,
    // 1.5, 2.25 and 3, evenly spread over 3.
    StartCircle(ball, 3, Fp(3) * i / count + .75_fp);
    ParamsOf(ball).Set("NoStageClear", 1);
  }
  AddBuff(c.player, {"31011", dur, 1, c.player});
  return false;
}

// ---- Flying knives

bool KnifeForHit(TriggerCall& c) {
  const Fp cd = c.v(2);
  // This attacker's "bat" action has a countdown of its own, twice the normal rest. While it runs,
  // the firing ends without a knife and without c.Rest; with a cd of 0.5 the wait is 1.
  if (c.attacker && c.attacker->BaseID() == 100004 && c.attacker->ActionMgr->CurrentActionName() == "bat") {
    ActorCountDown& pauses = *c.player->ActionCountDown;
    if (pauses.GetCountDown("rc_bat_feidao_cd") > Fp::Zero) return true;
    pauses.SetCountDown("rc_bat_feidao_cd", 2 * cd);
  }
  ActorFuncUtils::CreateFeiDao(c.player, {c.player->DirFp(), 0}, {}, c.target);
  return c.Rest(cd);
}

bool FanOfKnives(TriggerCall& c) {
  const ActorPosition& position = *c.player->ActorPosition;
  // A player who rises faster than the threshold counts as aloft even while IsOffGround is still
  // false.
  const bool isAloft =
      position.IsOffGround || position.CurPhysicsVelocity().y > ActorDefine::ActorOffGroundVelocityYThreshold;
  const int count = c.n(2);
  for (int i = 0; i < count; ++i) {
    // Aloft the knives fill a circle, otherwise a half circle: six stand 60 or 30 degrees apart,
    // and the last stops one step before the end. Multiplying before the whole-number division
    // keeps the loss below one degree.
    const Fp2 way = ActorUtil::Angle2DeltaPos(i * (isAloft ? 360 : 180) / count);
    ActorFuncUtils::CreateFeiDao(c.player, way, {way.x * .25_fp, way.y * .25_fp});
  }
  return true;
}

bool CallKnivesBack(TriggerCall& c) {
  const List<Ptr<BulletObj>> knives = OwnBullets(c.player, "", "FeiDao");
  for (const auto& knife : knives) {
    knife->ActionMgr->ChangeAction("feidao_back");
    AddBuff(knife, {"34681", 2, 1, c.player});
  }
  const Ptr<ActorBase> portal = Kept(c.player, "FeiDaoPortal");
  // A portal that is still active is left in place, and one that has ended may be replaced.
  // Without 3275 the knives return but no portal is made.
  if ((portal && portal->ActiveState == ActorActivity::Active) || !Trigger(c.player, 3275)) return true;
  // Stored on the player under the name looked up above, which is how the next call finds it.
  return Keep(c.player, "FeiDaoPortal", Shoot(c.player, {800009, "feidao_portal", Center(c.player)}));
}

}  // namespace

void AddBlades(TriggerFuncs& f) {
  AddWounds(f);
  AddSwords(f);
  f("tr3001", "buff 30011, buff 30011_attack, bullet 800007") = ShootBall;
  f("tr3101", "buff 31011, bullet 800008") = CircleWithBalls;
  f["tr3268"] = [](TriggerCall& c) {
    AddTrigger(c.player, 32691, 1);
    AddTrigger(c.player, 32701, 1);
  };
  f("tr3269", "buff 34681") = CallKnivesBack;
  f("tr3270", "buff 34681, bullet 800009") = KnifeForHit;
  f("tr3272", "buff 34681, bullet 800009") = FanOfKnives;
}

}  // namespace zarn
