/*
 * Lets objects made by a hero's passives call forth further ones: flashes, rings, slimes, ice,
 * fragments and puddles, as well as buffs for those nearby. Each function looks up its passive on
 * c.root, takes damage and counts from its values and places the result near the actor or the
 * hero. The reactions at the top also carry a TriggerChain, which Unfired tests and the creating
 * functions receive, so that a passive doesn't set itself off without end. Counters and marks for
 * single objects are kept in their parameters and tags.
 */
#include <algorithm>
#include <array>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

using Utils = ActorFuncUtils;

// The passive, unless the chain of reactions that made the actor has fired it already.
TriggerRef Unfired(const ActorCall& c, int family) {
  const Ptr<TriggerChain> chain = TriggerChain::Of(c.actor);
  // The id in the chain is the family with a 1 added at the end: 2468 becomes 24681. Callers pass
  // the same number on when they create something, and the two must agree or the passive could
  // fire again. Without a chain only the passive counts.
  return chain && chain->Has(family * 10 + 1) ? TriggerRef() : Trigger(c.root, family);
}

// -2, -1, 1 or 2; 0 only for exactly one half.
Fp RandomStep() {
  // A random 0.1 gives -1.6 and is rounded down to -2, while 0.7 gives 0.8 and is rounded up to 1.
  // Rounding away from zero keeps the result off the middle.
  const Fp x = BattleUtils::Random01() * 4 - 2;
  return x > Fp::Zero ? MathFp::ceil(x) : MathFp::floor(x);
}

void AddChainedObjects(ActorFuncs& f) {
  f("CreateBullet_2468", "bullet 800001") = [](ActorCall& c) {
    const TriggerRef mine = Unfired(c, 2468);
    if (!mine) return;
    // The place is one or two units to the side of the hero, not of the actor that called.
    const Fp2 at = Center(c.root) + Fp2{RandomStep(), 0};
    Utils::CreateDiLei(c.root, at, mine.v(0), TriggerChain::Of(c.actor), 24681);
  };
  f("CreateBullet_2469", "buff 3023_11, buff 35261_end, bullet 800004") = [](ActorCall& c) {
    if (const TriggerRef flash = Unfired(c, 2469)) {
      Utils::CreateShanGuang(c.root, Center(c.actor), 0, flash.v(0), 1, TriggerChain::Of(c.actor), 24691);
    }
  };
  f("CreateLuoleiByTr2107", "buff 21401, bullet 800002") = [](ActorCall& c) {
    const TriggerRef bolt = Unfired(c, 2107);
    // The chance is rolled only after the passive was found and hadn't fired in this chain.
    if (!bolt || !ChanceOrEqual(bolt.v(1))) return;
    Utils::CreateLuolei(c.root, c.actor->PositionFp(), bolt.v(0), TriggerChain::Of(c.actor), 21071);
  };
  f("CreateLuoleiByTr2160", "buff 21401, bullet 800002") = [](ActorCall& c) {
    if (const TriggerRef bolt = Unfired(c, 2160)) {
      Utils::CreateLuolei(c.root, c.actor->PositionFp(), bolt.v(0), TriggerChain::Of(c.actor), 21601, true);
    }
  };
  f("CreateShanGuangByTr3544", "buff 3023_11, buff 35261_end, bullet 800004") = [](ActorCall& c) {
    if (const TriggerRef flash = Unfired(c, 3544)) {
      Utils::CreateShanGuang(c.root, c.actor->PositionFp(), 0, flash.v(1), 0, TriggerChain::Of(c.actor), 35441);
    }
  };
  f("CreateRenHuanByTr3253", "bullet 800009") = [](ActorCall& c) {
    if (const TriggerRef ring = Unfired(c, 3253)) {
      Utils::CreateRenHuan(c.root, Center(c.root), ring.v(1), TriggerChain::Of(c.actor), 32531);
    }
  };
  f("CreateHuoHuanByTr2454", "bullet 800001") = [](ActorCall& c) {
    const TriggerRef ring = Unfired(c, 2454);
    if (!ring) return;
    const bool isDouble = ParamsOf(c.actor).GetI("isDouble") == 1;
    // A double has its ring around the calling player if there is one. The root remains the owner
    // in either case.
    const Fp2 at = Center(isDouble && c.player ? c.player : c.root);
    Utils::CreateHuoHuan(c.root, at, ring.v(0), TriggerChain::Of(c.actor), 24541, isDouble ? 1 : 0);
  };
}

// Five flashes, one with each call.
void FlashInTurn(ActorCall& c) {
  constexpr std::array<Fp2, 5> offsets{{{0, 0}, {-2, 0}, {2, 0}, {-2, 2}, {2, 2}}};
  ParamSet& params = ParamsOf(c.actor);
  const int times = params.GetI("times");
  // The count is kept in the actor's parameters. The third call finds 2 and flashes at {2, 0}; the
  // sixth finds 5, which is outside the table, and does nothing.
  if (!c.root || times < 0 || times >= static_cast<int>(offsets.size())) return;
  const Fp2 at = c.actor->PositionFp() + offsets[static_cast<size_t>(times)];
  params.Set("times", times + 1);
  Utils::CreateShanGuang(c.root, at, 0, params.GetFp("BlindingTime"), 0, TriggerChain::Of(c.actor), 35251);
}

void SplitSlime(ActorCall& c) {
  if (HasTag(c.actor, "isDouble") || FindBuff(c.actor, "33211_protect") || !Trigger(c.root, 3304)) return;
  const Fp damage = Bonus(c.root, 3321);
  const Fp2 at = c.actor->PositionFp();
  // The two slimes start a quarter unit to either side and move apart.
  for (const int dir : {1, -1}) Utils::CreateSlm(c.root, at + Fp2{Fp::OneOver4 * dir, 0}, {dir, 0}, damage, 1);
  // The tag is set before the actor is ended, so if ending it leads back here, it isn't split a
  // second time.
  AddTag(c.actor, "isDouble");
  c.actor->OnActionChangeToDestroy();
}

// A fan of a quarter circle, upwards.
void ScatterHail(ActorCall& c) {
  const TriggerRef passive = Trigger(c.root, 2286);
  if (!passive) return;
  const Fp2 at = Center(c.actor);
  const Fp damage = passive.v(0);
  const int count = passive.n(1, 3);
  // A single crystal has no gap to divide by, so its step is zero.
  const Fp step = count > 1 ? Fp::Pi / 2 / (count - 1) : Fp::Zero;
  // Three crystals get a step of 45 degrees and a start of 45, so they fly at 45, 90 and 135. A
  // single one goes straight up at 90.
  const Fp start = count > 1 ? (Fp::Pi - Fp::Pi / 2) / 2 : Fp::Pi / 2;
  for (int i = 0; i < count; ++i) {
    const Fp angle = step * i + start;
    Utils::CreateBingBaoCrystal(c.root, at, damage, 1, {MathFp::cos(angle), MathFp::sin(angle)}, "ice_gravity");
  }
}

void ScatterFragments(ActorCall& c) {
  const TriggerRef passive = Trigger(c.root, 2472);
  if (!passive) return;
  const Fp2 at = OnGround(Center(c.actor));
  const Fp damage = passive.v(0);
  const int count = passive.n(1);
  for (int i = 0; i < count; ++i) {
    // Fragments go right and left in turn. Only the height comes from the angle, 15 degrees for
    // the first, 45 for the second and 75 for the third, while x stays at 1 or -1.
    const Fp2 way{i % 2 == 0 ? 1 : -1, ActorUtil::Angle2DeltaPos((Fp(i) + Fp::Point5) * 30).y};
    const Ptr<BulletObj> fragment = Shoot(c.root, {800001, "dilei_danpian", at, way, damage});
    const Ptr<Buff> charge = FindBuff(c.actor, "24431_charge");
    // A charge on the actor would end with it, so each fragment gets its own copy with the same
    // strength and stacks.
    if (charge) AddBuff(fragment, {"24431_charge", 9, charge->Strength(), c.root, charge->Stack()});
  }
}

void StrengthenByCrowd(ActorCall& c) {
  const TriggerRef passive = Trigger(c.root, 3447);
  if (!passive) return;
  const Fp half = Fp::Point5 + 3;
  const int count = ScanAll(c.actor, {.range = Box(half, half), .faction = ActorTargetFactionFilter::all}).Count();
  if (count == 0) return;
  // Only full groups count: 7 found with 3 to a group make 2 steps, and n(2) is the upper limit.
  // The strength is v(0) for each step.
  const int steps = std::min(passive.n(2), Div(count, passive.n(1)));
  AddBuff(c.actor, {"34471", 1, passive.v(0) * steps, c.root});
}

void HoldNearby(ActorCall& c) {
  TriggerRef slow = Trigger(c.root, 2203);
  // Passive 2226 only stands in when 2203 is absent. Neither has an effect without 3448, which is
  // tested next.
  if (!slow) slow = Trigger(c.root, 2226);
  if (!Trigger(c.root, 3448)) return;
  // The hold is short, at 0.2, so it soon wears off for those who leave the area and must be
  // renewed by further calls.
  const BuffGrant hold{"34481", Fp::Point2, Fp::One - Fp::Point05, c.root};
  for (const auto& enemy : ScanAll(c.actor, {Ellipse(5, 5)})) {
    // Enemies that are still in an action beginning with "born" are neither held nor slowed.
    if (!enemy || enemy->ActionMgr->CurrentActionName().starts_with("born")) continue;
    AddBuff(enemy, hold);
    if (slow) Utils::AddBuffSlow(c.root, AsPlayer(enemy), slow.v(0), slow.v(2), slow.n(3));
  }
  // Bullets in the same area are held as well, but the slow is for enemies only.
  for (const auto& bullet : ScanBullets(c.actor, {Ellipse(5, 5)})) AddBuff(bullet, hold);
}

}  // namespace

void AddPassiveBullets(ActorFuncs& f) {
  AddChainedObjects(f);
  for (const auto& [name, family] : {std::pair{"CreateBullet_3344", 3344}, {"CreateBullet_3354", 3354}}) {
    // The family is captured by value, because the function runs long after the loop's variables
    // are gone.
    f[name] = [family](ActorCall& c) {
      const TriggerRef puddle = Trigger(c.root, family);
      if (puddle) Utils::CreateDuYe(c.root, OnGround(Center(c.actor)), puddle.v(0), puddle.v(1));
    };
  }
  f("CreateBullet_2464", "bullet 800001") = [](ActorCall& c) {
    const TriggerRef fire = Trigger(c.root, 2464);
    if (fire) Shoot(c.root, {800001, "dilei_huoyan", OnGround(Center(c.actor)), Fp2{}, fire.v(3)});
  };
  f("CreateBingZhuiByTr2256", "bullet 800003") = [](ActorCall& c) {
    const Fp2 above = c.actor->PositionFp() + Fp2{c.p.GetFp("offset_x"), 0};
    const Fp scale = c.p.GetFp("scale", 1);
    // The spike needs a point on the ground: a place at y 6 that is 4 above the ground gives y 2.
    // The x offset is added first, as the ground may be at another height there.
    const Fp2 ground{above.x, above.y - BattleUtils::GroundHeight(above)};
    if (const TriggerRef spike = Trigger(c.root, 2256)) Utils::CreateBingzhui(c.root, ground, spike.v(0), scale, 2256);
  };
  f("CreateShanguangByTr3525", "buff 3023_11, buff 35261_end, bullet 800004") = FlashInTurn;
  f("CreateBullet_3321", "buff 33041, buff 33041_count, buff 33211, bullet 800005") = SplitSlime;
  f("CreateBullet_2286", "bullet 800003") = ScatterHail;
  f("CreateBullet_2472", "bullet 800001") = ScatterFragments;
  f("AddBuffByTr3447", "buff 34471") = StrengthenByCrowd;
  f("AddBuffByTr3448", "buff 2102, buff 22341") = HoldNearby;
  f["AddBuffByTr5931"] = [](ActorCall& c) {
    const TriggerRef ball = Trigger(c.root, 5931);
    if (ball && HasTag(c.actor, "addMP")) MpBall(c.root, Center(c.root), ball.v(1));
  };
  // The loop above registers these two names without their buffs and bullet, so they are listed
  // here. A family added to the loop needs its own line.
  f.Spawn("CreateBullet_3344", "buff 24771, buff 33251, buff 33361, bullet 800005");
  f.Spawn("CreateBullet_3354", "buff 24771, buff 33251, buff 33361, bullet 800005");
}

}  // namespace zarn
