/*
 * Registers rules that raise, lower or cap the damage of a hit according to what both sides are
 * doing, their health, shields and statuses. Small rules are written in AddDamageRules; those with
 * several steps are functions of their own. They change c.hit directly, and two of them also leave
 * traces on an actor: a buff on the player as a charge, and a protect parameter on a metal target
 * that has been broken.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {
namespace {

ActionType DoingOf(const Ptr<ActorBase>& actor) { return actor->ActionMgr->CurrentActionType(); }

bool HitMoreWithEachStatus(TriggerCall& c) {
  // Counts kinds of status, not layers: a foe with ice, fire and slow and c.v(0) = 0.1 takes 1.3
  // times the damage. Without a status the hit is left alone.
  int count = 0;
  for (const char* status : {"elec", "ice", "slow", "fire", "poison", "blood", "dark", "light"}) {
    count += HasBuffTag(c.foe, status);
  }
  return count > 0 && ScaleDamage(c.hit, Fp::One + c.v(0) * count);
}

bool StabInTheBack(TriggerCall& c) {
  const int group = c.hit->SkillGroup();
  if (!c.target) return true;
  const Fp face = c.target->DirFp();
  // The border lies half a unit in front of the target. For a target at x = 0 facing 1, an
  // attacker at 0.3 still counts as behind, one at 0.6 does not.
  const bool isBehind = (c.target->PositionFp().x + Fp::Point5 * face - c.attacker->PositionFp().x) * face > Fp::Zero;
  const bool isAlong = c.hit->AttackFace * face > Fp::Zero;
  // Relies on the order of PlayerSkillGroup: whatever lies between Attack and LongAttack, both
  // included, is accepted.
  const bool isSkill =
      group >= static_cast<int>(PlayerSkillGroup::Attack) && group <= static_cast<int>(PlayerSkillGroup::LongAttack);
  if (!isSkill || !isBehind || !isAlong || CantBeTakenFromBehind(c.target)) return false;
  const VictimData& victim = *c.hit->HitData->Victim;
  if (victim.NoCombo) return false;
  // Has the target keep its present facing, unless the hit data opts out.
  if (!victim.IgnoreBackBehitTurnCtrl) c.hit->TargetHitTurnFace = face;
  ScaleDamage(c.hit, Fp::One + c.v(0));
  const Fp2 place = Center(c.target);
  SceneEffect("Hit/buff_656", place, {c.player->DirFp(), 1});
  const TriggerRef more = Trigger(c.player, 5918);
  // The ball needs passive 5918 and takes its amount from that passive, not from this one; Ultra
  // hits give none.
  if (more && group != static_cast<int>(PlayerSkillGroup::Ultra)) SpBall(c.player, place, more.v(0));
  return true;
}

bool BreakMetal(TriggerCall& c) {
  if (!HasTag(c.target, "Metal")) return false;
  if (!Hurts(c.hit)) return true;
  // Bosses have a threshold of their own.
  const Fp weak = HasTag(c.target, "Boss") ? c.v(2) : c.v(1);
  // Above the threshold this is a plain increase; the break below is for weaker targets.
  if (c.target->Attr->HPR() >= weak) return ScaleDamage(c.hit, Fp::One + c.v(0));
  // The protect parameter is set at the end of a break, so a target goes through it once. Targets
  // with locked health never do.
  if (HasBuffTag(c.target, "lockhp") || ParamsOf(c.target).GetI("protect") != 0) return true;
  const auto life = static_cast<float>(c.target->Attr->HP());  // all that is left
  // The remaining health was read above, ahead of this buff, because it is the number shown to the
  // player. The hit itself is scaled to 0, so that it adds nothing to the buff.
  AddBuff(c.target, {"32361", Fp::Point05, 2 * weak, c.player});
  ScaleDamage(c.hit, 0);
  const Fp2 place = Center(c.target);
  BattleUtils::ShowDamageNumber(life, static_cast<float>(place.x), static_cast<float>(place.y + Fp::Point5));
  ParamsOf(c.target).Set("protect", 1);
  return true;
}

bool LimitDamage(const Ptr<ActorHitResult>& hit, Fp most) {
  if (hit->DamageTotal() < most) return false;
  // The whole limit goes into the physical part, so the elemental part has to be emptied or the
  // sum would exceed it. Damage equal to the limit is rewritten too and reports true.
  hit->DamageDetail->ElementDamage = 0;
  hit->DamageDetail->PhsycalDamageTotal = most;
  return true;
}

Fp BonusOfFlight(const TriggerCall& c) {
  const Fp time = c.player->ActorPosition->LastOnGroundTimeEllaps();
  // Grows with the time in the air beyond c.v(1), up to c.v(3). With values 1, 0.1 and 0.5, three
  // units of time give 0.2 and ten give 0.5 instead of 0.9.
  return time > c.v(1) ? MathFp::min((time - c.v(1)) * c.v(2), c.v(3)) : Fp::Zero;
}

}  // namespace

void AddDamageRules(TriggerFuncs& f) {
  f["tr4107"] = HitShieldHarder;
  f["tr4108"] = [](TriggerCall& c) {
    const Fp shield = c.target->Attr->Shield();
    // Only a hit that uses up the whole shield is strengthened; others end with true and
    // unchanged.
    return !(shield > Fp::Zero && c.hit->DamageTotal() >= shield) || ScaleDamage(c.hit, Fp::One + c.v(0));
  };
  for (const auto& [name, tag] : {std::pair{"tr4113", "Trap"}, {"tr4114", "Boss"}}) f[name] = ResistTag(tag);
  f("tr4117", "buff 41171") = [](TriggerCall& c) {
    // The first call gives the charge, the next one while it lasts weakens the hit and ends it.
    const Ptr<Buff> charge = FindBuff(c.player, "41171");
    if (!charge) return Give(c.player, {"41171", c.v(1), c.v(0), c.player});
    c.hit->MultiplyTotalDamageScaleBy(Fp::One - c.v(0));
    return EndSoon(charge);
  };
  f["tr4304"] = CapByHealth;
  f["tr5028"] = [](TriggerCall& c) {
    return c.foe && ActorDefine::IsMoveState(DoingOf(c.foe)) && ScaleDamage(c.hit, Fp::One + c.v(0));
  };
  f["tr5030"] = [](TriggerCall& c) {
    return c.target && ActorDefine::IsAttackState(DoingOf(c.target)) && ScaleDamage(c.hit, Fp::One + c.v(0));
  };
  f["tr5032"] = [](TriggerCall& c) {
    return c.target &&
           (ActorDefine::IsPassiveState(DoingOf(c.target)) ||
            MathFp::length(c.target->ActorPosition->RealVelocityByDeltaPos()) < Fp::One) &&
           ScaleDamage(c.hit, Fp::One + c.v(0));
  };
  f["tr5035"] = HitMoreWithEachStatus;
  f("tr5037", "effect Hit/buff_656") = StabInTheBack;
  f("tr5051", "bullet 100037") = BreakMetal;
  f["tr5103"] = [](TriggerCall& c) { return Height(c.player) > Fp::Point2 && ScaleDamage(c.hit, Fp::One - c.v(0)); };
  f["tr5116"] = [](TriggerCall& c) {
    if (c.player->Attr->HPR() > c.v(0)) return false;
    // The result of the cap is dropped: low health alone makes this true, even if the hit was
    // already below the limit. tr5119 instead reports whether the cap took hold.
    LimitDamage(c.hit, c.v(1) * c.player->Attr->MaxHp());
    return true;
  };
  f["tr5119"] = [](TriggerCall& c) {
    return c.player->Attr->HPR() >= c.v(0) && LimitDamage(c.hit, c.v(1) * c.player->Attr->MaxHp());
  };
  f["tr5604"] = [](TriggerCall& c) { return ScaleDamage(c.hit, Fp::One + BonusOfFlight(c)); };
  f["tr5612"] = [](TriggerCall& c) { return ScaleDamage(c.hit, Fp::One + c.v(1)); };
}

}  // namespace zarn
