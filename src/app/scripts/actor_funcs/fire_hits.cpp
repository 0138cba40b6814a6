/*
 * Handles what happens when particular bullets hit, applying burns, poisons, slime, blasts and
 * fire spirits according to the passives the hero holds. The first three handlers find the hero
 * through the bullet's caster and do their own checks; the other four are registered through OnHit
 * and use c.root. Effects on the foe are buffs, while extra damage goes into the current hit
 * through ScaleDamage. Spirits are not spawned here but requested through Later, which runs
 * CreateHuoJingLing from elements.cpp.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actor_funcs/hit_tools.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/timing.h"
#include "framework/debug/log_tool.h"

namespace zarn {
namespace {

// It comes with the hero's next frame.
void CallFireSpirit(const Ptr<PlayerObj>& hero, const TriggerRef& passive, Fp2 at) {
  // Giving both coordinates makes that handler use this exact place, and notarget 1 keeps it from
  // setting the hero as the spirit's target.
  Later(hero, 0, "CreateHuoJingLing",
        {{"dam", passive.v(0)}, {"lifetime", passive.v(2)}, {"pos_x", at.x}, {"pos_y", at.y}, {"notarget", 1}});
}

void ShockAndBurn(ActorCall& c) {
  const Ptr<PlayerObj> hero = AsPlayer(c.actor->Caster());
  if (!hero || !c.foe) return;
  const bool isEnemy = HasTag(c.foe, "Monster", "Boss");
  if (const TriggerRef own = Trigger(hero, 2101)) AddBuff(c.foe, {"10001", own.v(0), own.v(1)});
  // Spirits and the extra fire damage depend on this passive too: without 2138, holding 2463 or
  // 2425 does nothing here.
  if (const TriggerRef blast = Trigger(hero, 2138)) {
    if (isEnemy) Shoot(hero, {800002, "fireboom", Center(c.foe), {}, blast.v(1)});
    const TriggerRef spirits = Trigger(hero, 2463), heat = Trigger(hero, 2425);
    // The test on spirits ends the loop at once when the passive is not held.
    for (int i = 0; spirits && i < spirits.n(3); ++i) CallFireSpirit(hero, spirits, Center(hero));
    // A v(0) of 0.2 turns the hit's damage into 1.2 times itself, for a foe that is already
    // burning.
    if (heat && HasBuffTag(c.foe, "fire")) ScaleDamage(c.hit, Fp::One + heat.v(0));
  }
  const TriggerRef poison = Trigger(hero, 3345);
  if (poison && isEnemy) ActorFuncUtils::AddBuffDelayPoison(hero, c.foe, poison.n(1), poison.v(0));
}

void WeakenAndCallSpirits(ActorCall& c) {
  if (!c.hit) return;
  const Ptr<PlayerObj> hero = AsPlayer(c.actor->Caster());
  // With no player as caster there are no passives to read, so the bullet and its action are
  // logged to help trace it.
  if (!hero) {
    const std::string action = c.actor->ActionMgr->CurrentActionName();
    Moxa::Debug::LogTool::LogError("GamePlay", "Tr24191_BulletHit " + c.actor->ActorName() + " " + action);
    return;
  }
  if (const TriggerRef own = Trigger(hero, 2419)) AddBuff(c.foe, {"24191_DamReduce", own.v(1), own.v(0), hero});
  const TriggerRef spirits = Trigger(hero, 2463);
  // These spirits appear where the bullet is, not at the hero's centre as in ShockAndBurn.
  for (int i = 0; spirits && i < spirits.n(3); ++i) CallFireSpirit(hero, spirits, c.actor->PositionFp());
}

void BlastAndCallSpirit(ActorCall& c) {
  const Ptr<PlayerObj> hero = AsPlayer(c.actor->Caster());
  if (!hero || !c.foe) return;
  if (const TriggerRef own = Trigger(hero, 2457)) AddBuff(c.foe, {"24571", own.v(1), own.v(0), hero});
  const TriggerRef blast = Trigger(hero, 2461);
  // The blast needs a foe with a fire buff, and the chance is rolled only then.
  if (blast && HasBuffTag(c.foe, "fire")) {
    const Fp2 at = Center(c.foe);
    if (ChanceOrEqual(blast.v(1))) Shoot(hero, {800001, "kill_fireboom", at, {}, blast.v(0)});
  }
  const TriggerRef spirit = Trigger(hero, 2476);
  if (!spirit || !FindBuff(c.foe, "1126")) return;
  Fp2 at = c.actor->PositionFp();
  if (!ChanceOrEqual(spirit.v(1))) return;
  // Scatters the spirit around the bullet: with rolls from 0 to 1, x moves by -0.5 to 0.5 and y by
  // 1 to 2.
  at.x += BattleUtils::Random01() - Fp::Point5;
  at.y += BattleUtils::Random01() + 1;
  CallFireSpirit(hero, spirit, at);
}

// Each so many hits of one bullet make it stronger.
void BurnByCount(ActorCall& c) {
  if (const TriggerRef own = Trigger(c.root, 2460)) ActorFuncUtils::AddBuffFire(c.root, c.foe, own.v(1), own.v(0), 1);
  if (const TriggerRef growth = Trigger(c.root, 3258)) {
    const Fp bonus = growth.v(0), step = growth.v(1), most = growth.v(2);
    // The count goes up before it is read, so the current hit is included. It sits on the bullet,
    // so each bullet counts for itself.
    AddBuff(c.actor, {"32581_count", 1, 1, c.root});
    // With a step of 3 and a most of 4, 7 hits give 2 steps and 15 hits give 4. At a bonus of 0.1,
    // 2 steps scale the damage by 1.2.
    const Fp steps = MathFp::floor(MathFp::min(Fp(BuffStack(c.actor, "32581_count")) / step, most));
    if (steps >= Fp::One) ScaleDamage(c.hit, Fp::One + bonus * steps);
  }
  const TriggerRef blood = Trigger(c.root, 3255);
  if (blood && HasBuffTag(c.foe, "blood")) AddBuff(c.foe, {"32551", Fp::Point1, blood.v(0), c.root});
}

void PoisonLater(ActorCall& c) {
  const TriggerRef own = Trigger(c.root, 3317);
  const Ptr<Buff> strength = FindBuff(c.root, "33171_end");
  if (own && strength) ActorFuncUtils::AddBuffDelayPoison(c.root, c.foe, own.v(0), strength->Strength());
  const Ptr<Buff> poison = Trigger(c.root, 3339) ? FindBuff(c.foe, "1126") : nullptr;
  if (!poison) return;
  // The stack limit is 3 unless the poison's own parameters override it.
  const int most = poison->ParamSet ? poison->ParamSet->GetI("OverrideMaxStack", 3) : 3;
  // A poison that has reached its limit is brought to an end early.
  if (poison->StackOrCoexistLayerCount() >= most) EndSoon(poison);
}

// Returns false in one case, when the bullet's count buff has a Duration of 0.2 or less; by then
// the kill poison has already been applied.
bool LeaveSlime(ActorCall& c) {
  if (const TriggerRef poison = Trigger(c.root, 3338)) {
    ActorFuncUtils::AddBuffKillPoison(c.root, c.foe, poison.v(0), poison.v(2), 0);
  }
  const TriggerRef slime = Trigger(c.root, 3365);
  const Ptr<Buff> count = FindBuff(c.actor, "33041_count");
  if (!slime || !count) return true;
  const Fp strength = slime.v(0) * (Fp::One + ParamsOf(c.actor).GetFp("damR3365"));
  if (count->Duration() <= Fp::Point2) return false;
  // The slime takes over the count buff's Duration, and the bullet then switches to its delete
  // action.
  AddBuff(c.foe, {"33651", count->Duration(), strength, c.root});
  if (c.actor->ActionMgr) c.actor->ActionMgr->ChangeAction("slm_delete");
  return true;
}

void StandInPuddle(ActorCall& c) {
  Fp strength = ParamsOf(c.actor).GetFp("dam");
  if (const TriggerRef growth = Trigger(c.root, 3335)) {
    // Stacks are read before this hit adds its own, so the first hit is not raised. A dam of 10, a
    // v(0) of 0.1 and 3 stacks give 13, and n(2) caps the stacks that count.
    strength *= Fp::One + growth.v(0) * std::min(BuffStack(c.foe, "30051_count"), growth.n(2));
    AddBuff(c.foe, {"30051_count", growth.v(1), strength, c.root});
  }
  // Lasts just 0.05, so the foe has to keep being hit to stay under it.
  AddBuff(c.foe, {"30051", Fp::Point05, strength, c.root});
  if (const TriggerRef poison = Trigger(c.root, 3343)) {
    ActorFuncUtils::AddBuffKillPoison(c.root, c.foe, poison.v(0), poison.v(1), 0);
  }
  const TriggerRef haste = Trigger(c.root, 3371);
  const Ptr<Buff> deadly = FindBuff(c.foe, "33551");
  // A buff with 0.2 or less to go is left alone; otherwise the floor of 0.1 below could lengthen
  // one that was nearly over.
  if (!haste || !deadly || deadly->TimeRemain() <= Fp::Point2) return;
  // Takes v(0) off the time left: 1.0 less 0.3 leaves 0.7, while 0.25 less 0.3 is held at 0.1.
  EndSoon(deadly, MathFp::max(deadly->TimeRemain() - haste.v(0), Fp::Point1));
}

}  // namespace

void AddFireHits(ActorFuncs& f) {
  f("Tr21011_BulletHit", "buff 1126, buff 33401, bullet 800002") = ShockAndBurn;
  f["Tr24191_BulletHit"] = WeakenAndCallSpirits;
  f("Tr24551_BulletHit", "buff 24571, bullet 800001") = BlastAndCallSpirit;
  f("Tr24601_BulletHit", "buff 1116, buff 32581_count") = OnHit(BurnByCount);
  f("Tr33171_BulletHit", "buff 1126, buff 33401") = OnHit(PoisonLater);
  f("Tr33041_BulletHit", "buff 1126, buff 33651") = OnHit(LeaveSlime);
  f("duye_dimian_BulletHit", "buff 1126, buff 30051_count") = OnHit(StandInPuddle);
}

}  // namespace zarn
