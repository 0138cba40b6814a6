/*
 * Fills in the functions of two kinds, "thunderbullet" and "totem": a lightning chain that hops
 * from victim to victim, balls that travel between totems, and the totems' own bolts, charge and
 * companions. The triggers of c.root decide which of these take effect and how strongly. A chain
 * makes at most one hop per call of Jump; what must last between calls stands in the bullet's
 * parameter set and in ActorJs_thunderbullet. The ball and companion functions are shared by both
 * kinds and told apart by TotemKind.
 */
#include "app/scripts/actors/blessings/thunder.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

constexpr int thunderBullet = 800002;
constexpr Fp2 toTheRight{1, 0};

// Only the length is stretched: a way of 8 gives the scale {2, 1}, turned to the angle from one
// end to the other.
void ShowBolt(const Ptr<PlayerObj>& hero, Fp2 from, Fp2 to) {
  const Fp2 way = to - from;
  const char* name = Trigger(hero, 2120) ? "Benediction/Lightning/benediction_lightning_04a"
                                         : "Benediction/Lightning/benediction_lightning_04";
  SceneEffect(name, from, {MathFp::length(way) / 4, 1}, ActorUtil::DeltaPos2Angle(way.x, way.y));
}

// ---- Lightning that jumps from one to the next

Ptr<ActorBase> FindNextVictim(const ActorCall& c, const Ptr<ActorBase>& last, bool mayComeBack) {
  // A target set beforehand goes before every scan, and is cleared at once so that it serves a
  // single jump; the next one has to search.
  if (const Ptr<ActorBase> chosen = c.actor->TargetMgr->GetDefaultTarget()) {
    c.actor->TargetMgr->SetTarget({});
    return chosen;
  }
  Scan scan{.range = Box(6, 6), .sort = ActorTargetSort::Nearest, .filter = Vulnerable()};
  scan.filter.NoBuff = "21041_thunder";
  scan.filter.CollisionCheck = CollisionFilter::Solid;
  if (const Ptr<ActorBase> found = ScanOne(c.actor, scan)) return found;
  // Before the first hit there is no victim to search from, so the second try keeps the box and
  // the order but drops the filter.
  if (!last) return ScanOne(c.actor, {scan.range, scan.sort});
  // This scan starts from the last victim, so its allies are the ones to hit next.
  scan.faction = ActorTargetFactionFilter::ally;  // of the last one
  // With trigger 2151 those who carry the thunder buff may be struck again, so a chain can go back
  // and forth between two.
  if (mayComeBack) scan.filter.NoBuff.clear();
  return ScanOne(last, scan);
}

void AddStatusesOfJump(const ActorCall& c, const Ptr<PlayerObj>& victim) {
  const TriggerRef discharge = Trigger(c.root, 2158), poison = Trigger(c.root, 3337), slow = Trigger(c.root, 2259);
  // The countdown stands on the hero, not on the bullet, so all his chains share it: while it
  // runs, buff 10001 stays on the victim and is not used up.
  if (discharge && FindBuff(victim, "10001") && c.root->ActionCountDown->GetCountDown("hit") <= Fp::Zero) {
    RemoveBuff(victim, "10001");
    c.root->ActionCountDown->SetCountDown("hit", discharge.n(2));
  }
  if (poison) ActorFuncUtils::AddBuffKillPoison(c.root, victim, poison.v(0), poison.v(2), 0);
  if (slow) ActorFuncUtils::AddBuffSlow(c.root, victim, slow.v(1), slow.v(2), slow.n(0));
}

void JumpTo(const ActorCall& c, const Ptr<ActorBase>& victim, Fp damage) {
  // Both ends are read before the bullet moves; read afterwards, they would be the same place and
  // the bolt would have no length.
  const Fp2 from = c.actor->PositionFp(), to = Center(victim);
  c.actor->SetPositionFp(to);
  c.actor->ActionMgr->ChangeAction("shandianlian");
  ShowBolt(c.root, from, to);
  BattleUtils::ForceHit(c.root, victim, "thunder_chain", thunderBullet, "shandianlian", damage, "");
  AddStatusesOfJump(c, AsPlayer(victim));
  if (const TriggerRef spike = Trigger(c.root, 2260)) {
    ActorFuncUtils::CreateBingzhui(c.root, victim->PositionFp(), spike.v(0), Fp::One, 2260);
  }
  PlayEffect(victim, "Hit/benediction_lightning_hit_601");
}

// One call is one hop. With Jumps at 2, and somebody to hit each time, two calls strike and leave
// 0; the third finds 0 and only overloads the last victim. Below 0 nothing happens.
void Jump(ActorCall& c) {
  const auto chain = c.As<ActorJs_thunderbullet>();
  ParamSet& params = ParamsOf(c.actor);
  const int jumps = params.GetI("Jumps");
  Fp damage = params.GetFp("dam");
  if (jumps < 0) return;
  const TriggerRef returning = Trigger(c.root, 2151);
  if (returning) {
    const int times = params.GetI("JumpTimes", 1);
    // The loss is taken once and doesn't pile up, since the lowered damage is never written back.
    // With dam 100, n(1) 2 and v(0) 0.3, the first two calls have 100 and each later one 70.
    if (returning.n(1) < times) damage *= Fp::One - returning.v(0);
    params.Set("JumpTimes", times + 1);
  }
  // Taken before lastHit is overwritten, since both the search and the overload need the victim of
  // the previous hop.
  const Ptr<ActorBase> last = chain->lastHit;
  const auto overload = [&] {
    if (const Ptr<PlayerObj> victim = AsPlayer(last)) {
      ActorFuncUtils::ShandianlianGuozai(c.root, c.actor, victim, damage, jumps);
    }
  };
  if (jumps == 0) return overload();
  // Lowered before the search, so a call that finds nobody uses up a jump too.
  params.Set("Jumps", jumps - 1);
  if (const Ptr<ActorBase> victim = FindNextVictim(c, last, static_cast<bool>(returning))) {
    chain->lastHit = victim;
    return JumpTo(c, victim, damage);
  }
  // A chain that has hit nobody ends without a trace. One that has run out of victims overloads
  // the last of them, with the number of jumps as it was before this call lowered it.
  if (!last) return;
  overload();
  if (const TriggerRef ball = Trigger(c.root, 3346)) {
    ActorFuncUtils::CreateDuDan(c.root, c.actor->PositionFp(), ball.v(0), 0, 0, 0);
  }
}

// ---- Totems, and balls of lightning between them. Two classes have these functions, each in its own way.

enum class TotemKind { Bullet, Totem };

Scan TotemsNear(Fp x, Fp y, ActorTargetSort sort) {
  Scan scan{Box(x, y), sort, ActorTargetFactionFilter::ally};
  scan.filter.ReqPlTag = "totem";
  scan.filter.InvincipalMax = 10;
  return scan;
}

Ptr<ActorBase> NearestTotem(const ActorCall& c, Fp x, Fp y) {
  Scan scan = TotemsNear(x, y, ActorTargetSort::Nearest);
  return BattleTargetScanUtil::ScanOneBullet(c.actor, scan.range, true, scan.faction, scan.sort, &scan.filter);
}

// A totem takes the nearest one around itself. The other kind searches around the hero and keeps
// the last entry that isn't itself, so the order of the scan decides. Without a partner no ball is
// sent.
Ptr<ActorBase> FindPartner(const ActorCall& c, TotemKind kind) {
  if (kind == TotemKind::Totem) return NearestTotem(c, 20, 10);
  Ptr<ActorBase> partner;
  for (const auto& totem : ScanBullets(c.root, TotemsNear(20, 10, ActorTargetSort::Default))) {
    if (totem != c.actor) partner = totem;
  }
  return partner;
}

void SendBallToPartner(ActorCall& c, TotemKind kind) {
  const TriggerRef passive = Trigger(c.root, 2177);
  const Ptr<ActorBase> partner = passive ? FindPartner(c, kind) : nullptr;
  if (!partner) return;
  // Both ends are stored on this actor before the ball is made, so they can already be looked up
  // while it is being created.
  Keep(c.actor, "totem", partner);
  Keep(c.actor, "sourceTotem", c.actor);
  ActorFuncUtils::CreateTrackDianqiu(c.root, 1, passive.v(0), 5, "dianqiu", passive, 1, c.actor, 2177);
}

// More than a question, for it also runs the clock. Balls tagged 2175 are done within 0.1 of "pos"
// on both axes, the others after a time: -1 means no clock, the first call starts it, and with a
// patience of 2.5 a start at 10 is over at 12.5. A missing or dead target ends the wait at once.
bool IsBallDone(const Ptr<ActorBase>& ball, Fp patience) {
  const Ptr<ActorBase> target = ball->TargetMgr->GetDefaultTarget();
  if (!target || (target->Attr && target->Attr->HP() <= Fp::Zero)) return true;
  ParamSet& params = ParamsOf(ball);
  if (HasTag(ball, "2175")) return MathFp::maxabscomponent(ball->PositionFp() - params.GetFp2("pos")) < .1_fp;
  const Fp start = params.GetFp("moveStartTime", -1), now = BattleBase::Cur->FightTimeFp;
  const bool isDone = start >= Fp::Zero && now - start >= patience;
  if (isDone) params.Set("moveStartTime", -1);
  else if (start < Fp::Zero) params.Set("moveStartTime", now);
  return isDone;
}

void SendBallTo(const Ptr<ActorBase>& ball, const Ptr<ActorBase>& target, Fp lift) {
  if (!target) return;
  ball->TargetMgr->SetTarget(target);
  const Fp2 place = Center(target), way = place - ball->PositionFp();
  StartMotion(ball, {AddMotionType::Linear, way + Fp2{0, lift}, 3, true, false, "totem"});
  // With next to no way to go sideways the ball is destroyed, even if the target is far above or
  // below.
  if (MathFp::abs(way.x) < .1_fp) ball->OnActionChangeToDestroy();
  // The lift is left out here. That suits the arrival test of IsBallDone, as balls without tag
  // 2177 are sent with a lift of 0.
  ParamsOf(ball).Set("pos", place);
}

void SteerBall(ActorCall& c, TotemKind kind) {
  const bool shuttles = HasTag(c.actor, "2177"), isTotem = kind == TotemKind::Totem;
  // IsBallDone has to come last: it may start the clock, which must not happen for actors that
  // carry neither tag.
  if (!c.root || (!shuttles && !HasTag(c.actor, "2175")) || !IsBallDone(c.actor, isTotem ? 3.5_fp : 2.5_fp)) return;
  if (shuttles) {
    // The old motion is stopped first, or it would go on pulling beside the new one.
    c.actor->MotionMgr->StopByTag("totem");
    const auto bullets = ScanBullets(c.root, {Box(20, 10), ActorTargetSort::Farest, ActorTargetFactionFilter::ally});
    // The list is sorted from the farthest, so the first with the tag is the totem farthest from
    // the hero. If there is none, the ball is destroyed.
    const auto totem = std::ranges::find_if(bullets, [](const auto& bullet) { return HasTag(bullet, "totem"); });
    if (totem == bullets.end()) return c.actor->OnActionChangeToDestroy();
    const Fp lift = Trigger(c.root, 2174) ? 1.7_fp : 1;
    SendBallTo(c.actor, *totem, isTotem ? lift : Fp::Zero);
  } else {
    SendBallTo(c.actor, ScanOne(c.root, {Box(16, 8), ActorTargetSort::Farest}), 0);
  }
  // Starts the clock anew for this leg, after IsBallDone has set it to -1.
  ParamsOf(c.actor).Set("moveStartTime", BattleBase::Cur->FightTimeFp);
  ParamsOf(c.actor).Set("hasMoved", 1);
}

Fp2 PointOnTotem(const Ptr<ActorBase>& totem) {
  // A random height above the center, which grows with the totem: a scale of 2 gives 0.5 to 3.5.
  return Center(totem) + Fp2{0, BattleUtils::RandomRange(.5_fp, totem->Scale() * 2 - .5_fp)};
}

void LinkNearestTotem(ActorCall& c) {
  const TriggerRef passive = Trigger(c.root, 2178);
  const Ptr<ActorBase> other = passive ? NearestTotem(c, 8, 6) : nullptr;
  if (!other) return;
  const Fp2 from = PointOnTotem(c.actor);
  const Fp2 to = PointOnTotem(other);
  ShowBolt(c.root, from, to);
  const Fp half = MathFp::length(to - from) / 2, damage = passive.v(0) * (Fp::One + Bonus(c.root, 2120));
  // ShowBolt only draws; this bullet carries the damage. It gets the same two ends and is scaled
  // to the whole distance, so a gap of 6 gives a scale of 6. With v(0) 40 and a bonus of 0.5 it
  // deals 60.
  const Ptr<BulletObj> bolt =
      Shoot(c.root, {thunderBullet, "totem_light_chain", from, MathFp::normalizesafe(to - from), damage});
  if (bolt) bolt->SetScale(half * 2);
  c.actor->PlayAudio("sfx_benediction_thunderbullet_shandianlian");
}

// Others hit this one in place of the totem, which nobody can hit.
void AddCompanion(ActorCall& c, TotemKind kind) {
  if (!c.root || !c.actor->AsBullet()) return;
  const bool isTotem = kind == TotemKind::Totem;
  const Ptr<BulletObj> companion = Shoot(c.root, {thunderBullet, "totem_behit", c.actor->PositionFp(), toTheRight, 0});
  if (!companion) return;
  if (isTotem) {
    Keep(c.actor, "behit_totem", companion);
    AddTag(companion, "behit_totem");
  }
  companion->TargetMgr->SetTarget(c.actor);
  // It is shot in the hero's name, so its side has to be changed before those who look for
  // monsters can find it.
  companion->ChangeFaction(static_cast<int32_t>(ActorFaction::Monster));
  companion->SetScale(c.actor->Scale());
  const Ptr<Buff> end = FindBuff(c.actor, "delay_destroy_self_totem");
  // Without the buff it lives for 6. If the totem has used up 4 of 10, the companion of a Totem
  // gets the remaining 6, that of a Bullet the full 10.
  const Fp dur = !end ? Fp(6) : isTotem ? end->TimeRemain() : end->Duration();
  AddBuff(companion, {"delay_destroy_self", dur, 1, isTotem ? c.root : nullptr});
  ActorFuncUtils::ApplyShadowChain(c.root, companion, Trigger(c.root, 3468), isTotem ? dur : Fp(99));
}

void AddTotemFunctions(ActorFuncs& f, TotemKind kind) {
  f("TotemSummonDQ", "buff 21311, bullet 800002") = [kind](ActorCall& c) { SendBallToPartner(c, kind); };
  f["DianqiuCheckTrackTarget"] = [kind](ActorCall& c) { SteerBall(c, kind); };
  f("CreateBeHitTotem", "buff 34571, buff delay_destroy_self") = [kind](ActorCall& c) { AddCompanion(c, kind); };
}

void ChargeTotem(ActorCall& c) {
  // A reference, so the sums below change the member itself. At 10 a call and a burst at 20, every
  // second call bursts; the threshold is subtracted rather than the charge set to 0, which keeps
  // any surplus.
  int32_t& charge = c.As<ActorJs_thunderbullet>()->m_curStack;
  charge += 10;
  if (charge < ActorJs_thunderbullet::KBurstStack) return;
  charge -= ActorJs_thunderbullet::KBurstStack;
  Shoot(c.actor, {thunderBullet, "totem_burst", Center(c.actor), toTheRight});
}

void ThrowKnives(ActorCall& c) {
  const TriggerRef knives = Trigger(c.root, 3278);
  const int count = knives ? knives.n(1, 3) : 0;
  const Fp damage = knives ? knives.v(0) : Fp::Zero;
  for (int i = 0; i < count; ++i) {
    // Multiplied before dividing, so the last knife lands on 60 even where 120 doesn't divide
    // evenly: 3 knives give -60, 0 and 60, and 8 begin with -60, -43, -26. The test for one knife
    // avoids a division by zero.
    const int degrees = (count > 1 ? i * 120 / (count - 1) : 0) - 60;  // from straight up
    const Fp angle = Fp(degrees) * Fp::Pi / 180;
    // As the angle counts from straight up, sine gives x and cosine y below; this x only shifts
    // the knife by a random bit.
    const Fp x = BattleUtils::Random01();
    ActorFuncUtils::CreateFeiDaoByLL(c.root, {MathFp::sin(angle), MathFp::cos(angle)}, {x, 0}, damage, {},
                                     c.actor->PositionFp());
  }
}

}  // namespace

void AddBlessingsThunder(ScriptKinds& k) {
  // This assignment replaces the whole row, so it has to stand before the functions are added, or
  // it would wipe them out.
  k["thunderbullet"] = {.trace = {.map = 3291}};
  ActorFuncs& f = k["thunderbullet"].functions;
  AddTotemFunctions(f, TotemKind::Bullet);
  f("LightningJump",
    "buff 10001, buff 1126, buff 2102, buff 22341, buff 33221, bullet 800003, bullet 800005, effect "
    "Benediction/Lightning/benediction_lightning_003, effect Benediction/Lightning/benediction_lightning_04a, effect "
    "Hit/benediction_lightning_hit_601") = Jump;
  f["TotemUpdate"] = ChargeTotem;
  f("TotemLightChain", "bullet 800002, effect Benediction/Lightning/benediction_lightning_04a") = LinkNearestTotem;
  f("CreateLuoLeiFeiDao", "buff 34681, bullet 800009") = ThrowKnives;

  k["totem"] = {.trace = {.map = 3297}};
  AddTotemFunctions(k["totem"].functions, TotemKind::Totem);
  // Unlike its namesake above, this one shoots nothing: it gives the hero a buff that lasts just
  // as long as the totem still has to live.
  k["totem"].functions(
      "TotemLightChain",
      "buff arrange_totem_light_chain_interval, bullet 800002, effect Benediction/Lightning/benediction_lightning_04a") =
      [](ActorCall& c) {
        const Ptr<Buff> end = FindBuff(c.actor, "delay_destroy_self_totem");
        if (end && Trigger(c.root, 2178)) AddBuff(c.root, {"arrange_totem_light_chain_interval", end->TimeRemain()});
      };
  k["totem"].functions.Spawn("CreateBeHitTotem", "buff 34571, buff delay_destroy_self");
  k["totem"].functions.Spawn("TotemSummonDQ", "buff 21311, bullet 800002");
}

}  // namespace zarn
