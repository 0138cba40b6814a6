/*
 * Copies hits with parts of their own, down to the victim's buffs and the conditions of the
 * attacker's calls.
 */
#include "app/battle/action/items/hit_data.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

Ref<BuffAddConfigForVictim> BuffAddConfigForVictim::Clone() const { return CopyWithParts(*this); }

Ref<VictimData> VictimData::Clone() const {
  auto copy = CopyWithParts(*this);
  // The copied list still holds the original's entries until this loop replaces them.
  for (Ref<BuffAddConfigForVictim>& buff : copy->BuffList) buff = CopyOf(buff);
  copy->DistAdapt = CopyOf(DistAdapt);
  return copy;
}

bool ActionHitData::HasPassiveAction() const {
  FSP_TRACK(2578);
  // Reads through Victim, so that part must have been filled in.
  return !Victim->Action.empty() || !Victim->RandomActions.empty();
}

Ref<ActionHitData> ActionHitData::Clone() const {
  auto copy = CopyWithParts(*this);
  // CopyWithParts doesn't name these four, so they would stay shared, and SetTimeStart on the copy
  // would move the original.
  copy->TickRange = CopyOf(TickRange);
  copy->HitBox = CopyOf(HitBox);
  copy->CamShake = CopyOf(CamShake);
  copy->Victim = CopyOf(Victim);
  for (ActorHitDataScriptCall& call : copy->AttackerCalls) call = call.Clone();
  copy->UniqueIdGen = 0;  // until its action is prepared
  return copy;
}

ActorHitDataScriptCall ActorHitDataScriptCall::Clone() const {
  return {.ConditionGroup = CopyOf(ConditionGroup), .CalcStage = CalcStage, .FuncCall = FuncCall};
}

}  // namespace zarn
