/*
 * Gives a pillar of light its effects: it marks enemies, strengthens allies by an amount that
 * grows with the crowd around it, and helps or creates the totems and storms of other passives.
 * Nearly all amounts come from triggers on the root hero. Shine works out the area and the
 * strength once and hands them to the functions for both sides, so that enemies are counted,
 * marked and allies strengthened over the same width and height.
 */
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// ---- A pillar of light: it marks enemies and strengthens allies

void ShineOnEnemies(const ActorCall& c, Fp x, Fp y) {
  // The two passives work apart from each other: the mark goes to whoever is in the box, the buff
  // below to those in the ellipse of the same size.
  if (const TriggerRef mark = Trigger(c.root, 3559)) {
    for (const auto& foe : ScanAll(c.actor, {Box(x, y)})) {
      ActorFuncUtils::AddBuffLightMark(c.root, AsPlayer(foe), mark.v(1), mark.v(0));
    }
  }
  if (!Trigger(c.root, 3267)) return;
  // Lasts only half a second, so it takes repeated calls to keep it on a foe.
  for (const auto& foe : ScanAll(c.actor, {Ellipse(x, y)})) AddBuff(foe, {"32671", .5_fp, 1, c.root});
}

void ShineOnAllies(const ActorCall& c, Fp x, Fp y, Fp dur, Fp strength) {
  const TriggerRef more = Trigger(c.root, 3530);
  for (const auto& ally : ScanAll(c.actor, {Box(x, y), ActorTargetSort::Default, ActorTargetFactionFilter::ally})) {
    AddBuff(ally, {"35261_dam", dur, strength, c.root});
    if (more) AddBuff(ally, {"35301", more.v(0), more.v(1), c.root});
  }
}

// The more enemies there are, the stronger it is.
Fp CrowdBonus(const ActorCall& c, Fp x, Fp y) {
  const TriggerRef crowd = Trigger(c.root, 3538);
  // Without the passive this is 0, and the check below then also keeps the division from failing.
  const int perStep = crowd ? crowd.n(1) : 0;
  if (perStep <= 0) return {};
  // Whole steps count: 7 enemies at 3 per step make 2 steps, v(2) caps the steps, and with a v(0)
  // of 0.1 the bonus is 0.2.
  return MathFp::min(ScanAll(c.actor, {Box(x, y)}).Count() / perStep, crowd.v(2)) * crowd.v(0);
}

void Shine(ActorCall& c) {
  // A bonus of 0.5 turns 3 by 5 into 4.5 by 7.5.
  const Fp wider = Fp::One + Bonus(c.root, 3513), x = wider * 3, y = wider * 5;
  const TriggerRef strong = Trigger(c.root, 3526);
  const Fp strength = (strong ? strong.v(1) : Fp::Zero) + CrowdBonus(c, x, y);
  ShineOnEnemies(c, x, y);
  // Passive and crowd are added first and then raised together: 0.2 and 0.1 with a bonus of 0.5
  // give 0.45.
  ShineOnAllies(c, x, y, strong ? strong.v(0) : Fp::Zero, strength * (Fp::One + Bonus(c.root, 3539)));
}

// ---- What other passives have put there

List<Ptr<BulletObj>> HelpersNear(const ActorCall& c, const std::string& tag, int height) {
  // Having the passive doubles the reach whatever its value, unlike in Shine, where the value
  // counts. The height is a multiple of it: 2 gives 13 by 26 with the passive.
  const Fp reach = Trigger(c.root, 3513) ? 13 : 6.5_fp;
  Scan scan{Box(reach, reach * height), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  scan.filter.ReqPlTag = tag;
  scan.filter.InvincipalMax = 10;
  return ScanBullets(c.actor, scan);
}

void SummonTotems(ActorCall& c) {
  const Fp x = c.p.GetFp("x");
  const TriggerRef totem = Trigger(c.root, 2181);
  if (!totem) return;
  const Fp2 center = Center(c.actor);
  const Fp scale = Fp::One + Bonus(c.root, 2174, 1);
  const Fp damage = totem.v(0), dur = totem.v(1);
  const int count = totem.n(3);
  // One on either side of the pillar at the distance x, each set on the ground below its own
  // place, as the ground may differ.
  for (const Fp2 place : {OnGround(center + Fp2{x, 0}), OnGround(center - Fp2{x, 0})}) {
    ActorFuncUtils::CreateShandianTuteng(c.root, place, damage, dur, scale, count);
  }
}

}  // namespace

void AddBlessingsLight(ScriptKinds& k) {
  k["lightbullet"] = {.trace = {.map = 3180}};
  ActorFuncs& f = k["lightbullet"].functions;
  f("CreateBullet_holyLight", "bullet $bullet_id") = [](ActorCall& c) {
    const int id = static_cast<int32_t>(c.p.GetFp("bullet_id"));
    const TriggerRef passive = Trigger(c.root, 3506);
    if (passive) {
      // Shot in the name of the hero but from where the pillar stands, and credited to the hero's
      // last skill.
      Shoot(c.root,
            {id, c.p.GetS("bullet_action", "holyLight"), c.actor->PositionFp(), Fp2{1, 1}, passive.n(0), LastSkill(c.root)});
    }
  };
  f["ScanTargetAndAddBuff_guangzhen"] = Shine;
  f("ScanTotemAndAddBuff", "buff 1204") = [](ActorCall& c) {
    const Fp strength = Bonus(c.root, 2181, 2);
    for (const auto& totem : HelpersNear(c, "totem", 1)) AddBuff(totem, {"1204", 5, strength, c.root});
  };
  f("ScanAndSpeedUpBingBao", "buff 22681_Beta") = [](ActorCall& c) {
    for (const auto& storm : HelpersNear(c, "BingBaoStorm", 2)) {
      // Each storm gets its own damage scale as the strength of the buff, so storms of different
      // strength are not treated alike.
      AddBuff(storm, {"22681_Beta", 3, storm->DamageScale, c.root});
    }
  };
  f("SummonTotem", "buff delay_destroy_self_totem") = SummonTotems;
}

}  // namespace zarn
