/*
 * Judges and changes the result of a hit before its damage is dealt, and staggers bosses with
 * buffs. CancelHit and BlockHit set the type of the hit, scale its damage through ScaleDamage and
 * clear the target's reaction.
 */
#include "app/scripts/runtime/hits.h"

#include "app/battle/core/actor_hit_result.h"

namespace zarn {

bool Hurts(const Ptr<ActorHitResult>& hit) { return hit && hit->DamageTotal() >= Fp::One; }
// A blocked hit counts even with no damage; an unblocked one with 0.5 doesn't.
bool Counts(const Ptr<ActorHitResult>& hit) { return hit && (hit->BeHitType == BattleActorBehitType::Block || Hurts(hit)); }

bool ScaleDamage(const Ptr<ActorHitResult>& hit, Fp factor) {
  if (hit) hit->MultiplyTotalDamageScaleBy(factor < Fp::Zero ? Fp::Zero : factor);
  return true;
}

// `less` is the share taken off: 0.25 multiplies the damage by 0.75, and 1 or more leaves none.
bool CancelHit(const Ptr<ActorHitResult>& hit, Fp less) {
  if (!hit) return true;
  hit->BeHitType = BattleActorBehitType::NotHit;
  ScaleDamage(hit, Fp::One - less);
  hit->DestActionName.clear();
  hit->TargetSpeed = {};
  hit->HitFreeze->Clear();
  hit->HitEffEnable = false;
  hit->HitAudios.clear();
  return true;
}

bool BlockHit(const Ptr<ActorHitResult>& hit, Fp less) {
  if (!hit) return true;
  hit->BeHitType = BattleActorBehitType::Block;
  ScaleDamage(hit, Fp::One - less);
  hit->DestActionName.clear();
  hit->TargetSpeed = {};
  // Unlike a cancelled hit, a blocked one keeps its effects, its sounds and the rest of its
  // freeze.
  hit->HitFreeze->FreezeVictimGround = {};
  return true;
}

bool MakeWeak(const Ptr<ActorBase>& boss, const BuffGrant& buff, const Ptr<ActorBase>& by) {
  AddBuff(boss, buff);
  AddBuff(boss, {"2302_true", Fp::Point3, 1, by});
  AddBuff(boss, {"3021", Fp::Point3, 1, by});
  return true;
}

}  // namespace zarn
