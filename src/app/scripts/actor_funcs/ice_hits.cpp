/*
 * Adds slows, other buffs and further objects when bullets of a hero's passives hit a foe. The
 * functions are registered through OnHit, which lets them run only with both c.root and c.foe set,
 * so they use the two without testing them again. Each looks up passives by number on the root and
 * takes durations and strengths from their values. Pauses are kept on the foe or the root, and the
 * count of spears on the bullet itself.
 */
#include "app/battle/actor/actor_count_down.h"
#include "app/scripts/actor_funcs/hit_tools.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/places.h"

namespace zarn {
namespace {

constexpr int spearPassive = 3540, spearId = 35401;

void SlowOrFreeze(ActorCall& c) {
  const TriggerRef own = Trigger(c.root, 2212);
  if (!own) return;
  // Any one of these four passives replaces the slow with buff 2101, so the foe doesn't get both
  // from this call.
  if (HasAny(c.root, {2204, 2235, 2247, 2250})) AddBuff(c.foe, {"2101", own.v(5), 1, c.root});
  else ActorFuncUtils::AddBuffSlow(c.root, c.foe, own.v(3), own.v(1), own.n(4));
}

void FreezeNowAndThen(ActorCall& c) {
  const TriggerRef own = Trigger(c.root, 2274), ice = Trigger(c.root, 2283);
  if (!own) return;
  // Without passive 2283, or while the foe's pause still runs, the foe is merely slowed.
  if (!ice || c.foe->ActionCountDown->GetCountDown("2283") > Fp::Zero) {
    ActorFuncUtils::AddBuffSlow(c.root, c.foe, own.v(2), own.v(1), own.n(3));
    return;
  }
  const Fp pause = ice.v(1);
  AddBuff(c.foe, {"2101", ice.v(0), 1, c.actor});
  RemoveBuff(c.foe, "2102");
  // The pause is kept on the foe, so all bullets that hit it share one pause while other foes have
  // their own.
  c.foe->ActionCountDown->SetCountDown("2283", pause);
}

void ParalyseAndMore(ActorCall& c) {
  if (const TriggerRef passive = Trigger(c.root, 2253)) AddBuff(c.foe, {"21521", passive.v(1), 1, c.root});
  if (Trigger(c.root, 2145)) {
    // Passive 2111 is preferred and 2168 is only a substitute, so a hero who has both gives a
    // single AddBuffElec.
    TriggerRef thunder = Trigger(c.root, 2111);
    if (!thunder) thunder = Trigger(c.root, 2168);
    if (thunder) ActorFuncUtils::AddBuffElec(c.root, c.foe, thunder.v(1), thunder.v(2), 1);
  }
  if (const TriggerRef own = Trigger(c.root, 2227)) AddBuff(c.foe, {"22271_DamReduce", own.v(2), own.v(1), c.root});
}

void SlowByAll(ActorCall& c) {
  // The fixed slow lasts 3.5 with a strength of 0.08. The four passives here are tested
  // independently, so a hero with several applies them all.
  if (Trigger(c.root, 2215)) ActorFuncUtils::AddBuffSlow(c.root, c.foe, slowTime, slowStrength);
  if (const TriggerRef more = Trigger(c.root, 2225)) {
    ActorFuncUtils::AddBuffSlow(c.root, c.foe, slowTime, slowStrength, more.n(5));
  }
  if (const TriggerRef ice = Trigger(c.root, 2222)) {
    AddBuff(c.foe, {"2101", ice.v(0), 1, c.root});
    RemoveBuff(c.foe, "2102");
  }
  if (const TriggerRef light = Trigger(c.root, 3558)) {
    ActorFuncUtils::AddBuffLightMark(c.root, c.foe, light.v(1), light.v(0));
  }
}

void DischargeAndMore(ActorCall& c) {
  const TriggerRef discharge = Trigger(c.root, 2158);
  // The pause is kept on the root under "hit", so removing 10001 from one foe delays it for all
  // the hero's other foes as well.
  if (discharge && FindBuff(c.foe, "10001") && c.root->ActionCountDown->GetCountDown("hit") <= Fp::Zero) {
    const int pause = discharge.n(2);
    RemoveBuff(c.foe, "10001");
    c.root->ActionCountDown->SetCountDown("hit", pause);
  }
  if (const TriggerRef poison = Trigger(c.root, 3337)) {
    ActorFuncUtils::AddBuffKillPoison(c.root, c.foe, poison.v(0), poison.v(2), 0);
  }
  if (const TriggerRef slow = Trigger(c.root, 2259)) {
    ActorFuncUtils::AddBuffSlow(c.root, c.foe, slow.v(1), slow.v(2), slow.n(0));
  }
  if (const TriggerRef spike = Trigger(c.root, 2260)) {
    ActorFuncUtils::CreateBingzhui(c.root, c.foe->PositionFp(), spike.v(0), 1, 2260);
  }
}

// A spear of light for each of the first hits, from behind the victim.
void ThrowSpear(const ActorCall& c, const Ptr<TriggerChain>& chain) {
  const TriggerRef spear = Trigger(c.root, spearPassive);
  // The new spear is given this chain and spearId. Finding the id in the chain therefore stops a
  // spear from calling forth another one.
  if (!spear || (chain && chain->Has(spearId)) || HasTag(c.foe, "Stuff")) return;
  ParamSet& bullet = ParamsOf(c.actor);
  // The count is stored in the bullet's parameters and so covers all its victims. With n(1) at 3,
  // counts 0, 1 and 2 throw a spear and 3 no longer does.
  const Fp count = bullet.GetFp("guangqiangcount");
  if (count >= spear.n(1)) return;
  // The side depends on the root's facing: for a hero facing right and a foe at x 20, the spear
  // starts at 12.
  const Fp2 from = c.foe->PositionFp() + Fp2{c.root->DirFp() > Fp::Zero ? -8 : 8, 0};
  ActorFuncUtils::CreateGuangQiang(c.root, from, spear.v(0), 1, chain, spearId, 1);
  bullet.Set("guangqiangcount", count + 1);
}

}  // namespace

void AddIceHits(ActorFuncs& f) {
  f("Tr21521_BulletHit", "buff 21521") = OnHit([](ActorCall& c) {
    // The passive sets the duration if the hero has it. Otherwise only actors tagged
    // "morve_maichong" give the buff, for 2 and without its "paralysis" tag.
    if (const TriggerRef own = Trigger(c.root, 2152)) AddBuff(c.foe, {"21521", own.v(0), 1, c.root});
    else if (HasTag(c.actor, "morve_maichong")) StripTag(AddBuff(c.foe, {"21521", 2, 1, c.root}), "paralysis");
  });
  f("Tr22121_BulletHit", "buff 2102, buff 22341") = OnHit(SlowOrFreeze);
  f("Tr22271_BulletHit", "buff 10001") = OnHit(ParalyseAndMore);
  f("Tr22741_BulletHit", "buff 2101, buff 2102, buff 22341") = OnHit(FreezeNowAndThen);
  f("Tr22151_BulletHit", "buff 2102, buff 22341") = OnHit(SlowByAll);
  f("Tr21791_BulletHit", "buff 10001, buff 1126, buff 2102, buff 22341, bullet 800003") = OnHit(DischargeAndMore);
  f("Tr21531_BulletHit", "buff 2303, buff 24771, buff 33251, buff 33361, bullet 800004, bullet 800005") =
      OnHit([](ActorCall& c) {
        const Ptr<TriggerChain> chain = TriggerChain::Of(c.actor);
        if (const TriggerRef own = Trigger(c.root, 2153)) AddBuff(c.foe, {"21521", own.v(0), 1, c.root});
        ThrowSpear(c, chain);
        if (const TriggerRef poison = Trigger(c.root, 3351)) {
          ActorFuncUtils::CreateDuYe(c.root, OnGround(c.foe->PositionFp()), poison.v(0), poison.n(1));
        }
      });
}

}  // namespace zarn
