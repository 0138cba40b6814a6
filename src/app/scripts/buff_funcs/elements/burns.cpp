/*
 * Lets fire and darkness act on a carrier. Both kinds of darkness take the same course: a start
 * function notes the layers, then the end function adds up the buff's strength and the extras for
 * weak health and for layers, deals the sum through a short buff and may renew the darkness. The
 * remaining functions make carriers flinch, set bubbles on fire, send out a Slm and soften certain
 * hits.
 */
#include "app/battle/actor/actor_define.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

void Flinch(BuffCall& c) {
  if (!c.root || !c.player || !HasTag(c.actor, "Monster", "Boss")) return;
  // Only an idle carrier without armour flinches, so no other action is cut short.
  if (!ActorDefine::IsIdleState(c.actor->ActionMgr->CurrentActionType()) || c.player->GetArmorType() > Fp::Zero) return;
  c.actor->ActionMgr->ChangeAction(Chance(.5_fp) ? "behit_middle" : "behit_up");
}

// Each bubble catches fire once.
bool CatchesFire(const Ptr<Buff>& bubble) {
  if (!bubble || bubble->ParamSet->GetI("33741_activated") != 0) return false;
  bubble->ParamSet->Set("33741_activated", 1);
  return true;
}

void BurnBubbles(BuffCall& c) {
  const Ptr<Buff> bubble = FindBuff(c.actor, "poison_bubble_wrap");
  const Ptr<Buff> ofBoss = FindBuff(c.actor, "poison_bubble_wrap_boss");
  const TriggerRef passive = Trigger(c.root, 3374);
  // Tested before CatchesFire, which marks the bubble as used; otherwise a call without the
  // passive would waste it.
  if (!passive) return;
  const Fp burn = passive.v(0), speed = passive.v(1);
  if (CatchesFire(bubble)) {
    // With a duration of 10, 6 left and speed 0.5, left becomes 6 / 1.5 = 4 and the elapsed time
    // 6. Both new buffs get the same 4, so that they match what remains of the bubble.
    const Fp left = bubble->TimeRemain() / (Fp::One + speed);
    bubble->TimeEllapsed = bubble->Duration() - left;
    AddBuff(c.actor, {"33741_addSpeed", left, speed, c.root});
    AddBuff(c.actor, {"33741_burn", left, burn, c.root});
  }
  if (CatchesFire(ofBoss)) AddBuff(c.actor, {"33741_burn", c.Left(), burn, c.root});
}

// ---- Darkness. It settles when it ends, and counts the layers that it began with.
void NoteLayers(BuffCall& c) { c.own->Set("MaxLayers", c.buff->CoexistLayerCount()); }
// Only layers beyond the first count: 4 give 3, and a missing note gives 0.
int MoreLayers(const BuffCall& c) { return std::max(c.own->GetI("MaxLayers"), 1) - 1; }

bool IsWeak(const BuffCall& c, Fp health, const TriggerRef& passive) {
  return passive && !HasTag(c.actor, "Boss") && health < passive.v(0);
}
Fp ForWeak(const BuffCall& c, Fp health) {
  const TriggerRef passive = Trigger(c.root, 2503);
  return IsWeak(c, health, passive) ? passive.v(1) : Fp::Zero;
}
void KillWeak(const BuffCall& c, Fp health) {
  // Needs a full stack as well as weak health; IsWeak rules out bosses.
  if (c.Stack() == c.buff->MaxStack() && IsWeak(c, health, Trigger(c.root, 2506))) {
    AddBuff(c.actor, {"1103", .5_fp, 10, c.root});
  }
}

void DarkenAgain(const BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 2507);
  if (!passive) return;
  const int times = ParamsOf(c.actor).GetI("RepeatTimes");
  // With v(2) = 2 the counts 0, 1 and 2 renew the darkness; at 3 it is not renewed and the count
  // returns to 0.
  const bool isDue = Fp(times) <= passive.v(2);
  if (isDue) ActorFuncUtils::AddBuffDark(c.root, c.player, passive.v(0), passive.v(1));
  ParamsOf(c.actor).Set("RepeatTimes", isDue ? times + 1 : 0);
}

void SettleDarkness(BuffCall& c) {
  if (!c.root) return;
  const Fp health = c.actor->Attr->HPR();
  Fp damage = c.Str() + ForWeak(c, health) + Bonus(c.root, 2504, 1);
  KillWeak(c, health);
  damage += Bonus(c.root, 2505, 1) * MoreLayers(c);
  AddBuff(c.actor, {"1125", 1, damage, c.root});
  DarkenAgain(c);
}

void BurnDarkness(BuffCall& c) {
  NoteLayers(c);
  if (!Trigger(c.root, 2475)) return;
  const Ptr<Buff> fire = c.actor->BuffMgr->FindByTagMask(Buff::TagMaskByTagName("fire"));
  if (!fire) return;
  // Takes the fire's whole duration, not what is left of it: strength 5 over 4 gives 20 even near
  // its end.
  const Fp damage = fire->Strength() * fire->Duration();
  const Fp2 place = Center(c.actor);
  RemoveBuff(c.actor, fire->Idx());
  Shoot(c.root, {800001, "kill_fireboom", place, {}, damage});
}

void StrikeByLightning(const BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 2165);
  const Ptr<TriggerChain> chain = TriggerChain::Of(c.actor);
  // A chain that already holds 21651 stops here, so this lightning cannot set itself off again.
  if (!passive || (chain && chain->Has(21651))) return;
  ActorFuncUtils::CreateLuolei(c.root, OnGround(c.actor->PositionFp()), passive.v(0), chain, 21651);
}

void ExplodeDarkness(BuffCall& c) {
  if (!c.root) return;
  const Fp health = c.actor->Attr->HPR();
  Fp damage = c.Str() + ForWeak(c, health), more = Bonus(c.root, 3306, 1);
  if (const TriggerRef healthy = Trigger(c.root, 3307); healthy && health > healthy.v(0)) more += healthy.v(1);
  KillWeak(c, health);
  damage += Bonus(c.root, 2505, 1) * MoreLayers(c) + Bonus(c.root, 3308, 1) * MoreLayers(c);
  AddBuff(c.actor, {"1126_dam", 1, damage * (Fp::One + more), c.root});
  DarkenAgain(c);
  if (const TriggerRef ball = Trigger(c.root, 3340)) {
    ActorFuncUtils::CreateDuDan(c.root, Center(c.actor), ball.v(0), 0, 0, 0);
  }
  if (Trigger(c.root, 2164)) RemoveBuff(c.actor, "10001");
  StrikeByLightning(c);
}

}  // namespace

void AddElementsBurns(BuffFuncs& f) {
  f["Repeat_1116"] = Flinch;
  f["Repeat_33741"] = BurnBubbles;
  f("Delay_33041", "buff 33041, buff 33041_count, buff 33211, bullet 800005") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.root, 3304);
    if (passive) ActorFuncUtils::CreateSlm(c.root, c.root->PositionFp(), {c.root->DirFp(), 0}, passive.v(1), false);
  };
  f["BeHit_1402"] = [](BuffCall& c) {
    if (!c.root || !c.hit || HitId(c.hit) != c.p.GetS("hitDataId")) return;
    // A strength of 0.1 with 3 stacks gives a factor of 0.7; max limits the share taken off and is
    // 1 when absent.
    ScaleDamage(c.hit, Fp::One - MathFp::min(c.Str() * c.Stack(), c.p.GetFp("max", 1)));
  };
  f["Start1124"] = NoteLayers;
  f("End1124", "buff 1124, buff 1125") = SettleDarkness;
  f("Start1126", "bullet 800001") = BurnDarkness;
  f("End1126", "buff 1124, buff 1126_dam, buff 21401, buff 33221, bullet 800002, bullet 800005") = ExplodeDarkness;
}

}  // namespace zarn
