/*
 * Adds the extra results of bullet hits: buffs, stacked damage, blade storms, pulses and waves of
 * light. AddBloodHits ties the handlers to their names. A handler looks up triggers on the root by
 * number, and a trigger that isn't found leaves out its part of the work, while its values set
 * damage, time and limits. Counts that must last from one hit to the next live in the ParamSet of
 * the root or of the victim, or in the stack of a buff.
 */
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/actor_funcs/hit_tools.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/timing.h"

namespace zarn {
namespace {

void BleedAndTurn(ActorCall& c) {
  const TriggerRef blood = Trigger(c.root, 3256);
  if (blood && HasBuffTag(c.foe, "blood")) AddBuff(c.foe, {"32551", Fp::Point1, blood.v(0), c.root});
  if (!Trigger(c.root, 3252)) return;
  // Strength is 0.5 + 0.2 + 0.05 = 0.75. Its sign depends on the side of the actor and on the way
  // the victim faces: a victim to the right gets -0.75 when its DirFp() is 1 and 0.75 when it is
  // -1.
  const Fp strength = Fp::Point5 + Fp::Point2 + Fp::Point05;
  const bool isLeft = c.actor->PositionFp().x < c.foe->PositionFp().x;
  AddBuff(c.foe, {"3027_noboss", Fp::Point3, (isLeft ? -strength : strength) * c.foe->DirFp(), c.foe});
}

// Hits in quick succession do up to four times as much.
bool StackHits(const ActorCall& c) {
  // True lets the caller go on to its hit counters. That includes a hit without a target or
  // without this passive, where no damage is added.
  const TriggerRef passive = Trigger(c.root, 3274);
  if (!c.target || !passive) return true;
  if (!c.target->BuffMgr) return false;
  const Fp strength = passive.v(0);
  AddBuff(c.target, {"32741_HitStack", Fp::OneOver4, strength, RootOf(c.actor)});
  // The buff is granted first, so the stack already holds this hit and one is taken off. A stack
  // of 1 gives pow(2, 0) = 1 times the strength, 5 gives 2 times, and 9 or more give 4 times. The
  // max keeps a stack of 0 from counting as -1.
  const int earlier = std::max(BuffStack(c.target, "32741_HitStack") - 1, 0);
  c.hit->DamageDetail->ElementDamage += strength * (earlier <= 8 ? MathFp::pow(2, Fp(earlier) / 4) : Fp(4));
  return true;
}

// Each so many hits a storm of blades; a ring of them while that rests.
void CountHits(const ActorCall& c) {
  const TriggerRef passive = Trigger(c.root, 3276);
  if (!passive) return;
  const Fp damage = passive.v(0);
  ParamSet& params = ParamsOf(c.root);
  const int count = params.GetI("FDHitCount") + 1;
  params.Set("FDHitCount", count);
  if (!Every(count, std::abs(passive.n(1)))) return;
  // The ring also stands in for the storm when trigger 3205 is missing.
  if (c.root->ActionCountDown->GetCountDown("FeiDaoXuanRen") > Fp::Zero || !Trigger(c.root, 3205)) {
    ActorFuncUtils::CreateRenHuan(c.root, Center(c.root), damage, {}, 32761);
    return;
  }
  // The rest starts now and not when the storm appears half a second later, so a count reached in
  // between makes a ring and no second storm.
  Later(c.root, Fp::Point5, "CreateXuanRen", {{"dam", damage}});
  c.root->ActionCountDown->SetCountDown("FeiDaoXuanRen", 1);
}

void PulseByCount(const ActorCall& c) {
  const TriggerRef passive = Trigger(c.root, 2179);
  if (!passive || !c.foe) return;
  // The count lies on the victim under one key, so hits by different roots on the same victim add
  // up. With n(1) = 3 the third hit sends the pulse and the count starts again at 0.
  ParamSet& params = ParamsOf(c.foe);
  const int count = params.GetI("mHitTimes") + 1;
  params.Set("mHitTimes", count);
  if (count < passive.n(1)) return;
  ActorFuncUtils::CreateMaiChong(c.root, Center(c.foe), passive.v(0), c.foe, false, 1);
  params.Set("mHitTimes", 0);
}

void SendWaveAndMore(ActorCall& c) {
  if (Trigger(c.root, 3543)) {
    Fp damage = c.hit->DamageTotal();
    // Takes the share of buff 43131 out of the damage before it is passed on: with a strength of
    // 0.25, 125 becomes 125 / 1.25 = 100.
    if (const Ptr<Buff> bonus = FindBuff(c.root, "43131")) damage /= Fp::One + bonus->Strength();
    ActorFuncUtils::CreateGuangBo(c.root, Center(c.foe), c.actor->DirFp(), 0, damage, 0);
  }
  if (Trigger(c.root, 2256) && c.root->TriggerMgr->FindTriggerByIdxRange(22551, 22565, true, false)) {
    ActorFuncUtils::AddBuffSlow(c.root, c.foe, slowTime, slowStrength, 5);
  }
  const TriggerRef blind = Trigger(c.root, 3545);
  if (blind && FindBuff(c.foe, "35021")) AddBuff(c.foe, {"35451", Fp::Point1, blind.v(1), c.root});
}

// A wave of light sends on a weaker one from each that it hits, once for a victim at a time.
void PassWaveOn(ActorCall& c) {
  if (!c.root || !c.target) return;
  const bool isFull = HasTag(c.actor, "max_stack");
  const TriggerRef stun = Trigger(c.root, 3529), passive = Trigger(c.root, 3537);
  // Comes before the test of the other passive, because a full wave stuns even when it isn't
  // passed on.
  if (isFull && stun) AddBuff(c.target, {"2100", stun.v(1), 1, c.root});
  if (!passive || FindBuff(c.target, "35371")) return;
  // The same buff id has two uses: on the victim it blocks another wave for the pause, on the root
  // its stack limits how many waves are sent within a short time.
  if (FindBuff(c.root, "35371") && BuffStack(c.root, "35371") >= passive.n(2)) return;
  // With v(1) = 0.4 the next wave keeps 60% of the damage. The min stops a larger value at 1, so
  // that damage can't turn negative.
  const Fp damage = c.hit->DamageTotal() * (Fp::One - MathFp::min(passive.v(1), 1)), pause = passive.v(3);
  ActorFuncUtils::CreateGuangBo(c.root, Center(c.target), c.hit->AttackFace, 0, damage, isFull ? 1 : 0, Fp::One);
  AddBuff(c.target, {"35371", pause, 1, c.root});
  AddBuff(c.root, {"35371", Fp::Point2, 1, c.root});
}

}  // namespace

void AddBloodHits(ActorFuncs& f) {
  f["Tr32431_BulletHit"] = OnHit(BleedAndTurn);
  f("Tr32681_BulletHit", "bullet 800002, bullet 800009") = [](ActorCall& c) {
    if (!c.root || !StackHits(c)) return;
    CountHits(c);
    PulseByCount(c);
  };
  f("Tr35011_BulletHit", "buff 2100, buff 2102, buff 22341, bullet 800004") = OnHit(SendWaveAndMore);
  f("Tr35211_BulletHit", "buff 2100, buff 35371, bullet 800004") = PassWaveOn;
}

}  // namespace zarn
