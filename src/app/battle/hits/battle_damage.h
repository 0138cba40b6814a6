#pragma once

#include "app/battle/core/actor_hit_result.h"

namespace zarn {

// Resolves one hit: who is hit, how hard, and what becomes of both. Hooks of either side may change it on the
// way, and may start further hits.
class BattleDamage {
 public:
  // True when the hit has landed: also on armour, and when it was blocked.
  static bool ActorHitActor(Ptr<ActorBase> attacker, Ptr<ActorBase> target, Ref<ActionHitData> hitData,
                            Ptr<HitBox> attackBox, Ptr<BehitBox> behitBox, Ref<SkillActivateFixedPointWrap> skillActivate,
                            Ref<SkillDamageFixedPointWrap> skillDamage, Fp damageScale);

  // ---- Its steps, in their order. `player` is who attacks, or whose bullet does; there may be none.
  HIDDEN static bool calcCanNotifyEvent(const ActorHitResult& hit);  // it hurts, or makes the target react
  HIDDEN static bool PrecalcCanHit(ActorHitResult& hit);
  HIDDEN static void calcAttackFace(ActorHitResult& hit);
  // What the hit is going to be
  HIDDEN static void calcPlayerHitResult(ActorHitResult& hit, Ptr<PlayerObj> player);  // all of the following
  HIDDEN static void calcDamageType(ActorHitResult& hit, Ptr<PlayerObj> player);
  HIDDEN static void calcArmor(ActorHitResult& hit);
  HIDDEN static void calcTargetFace(ActorHitResult& hit);
  HIDDEN static std::string calcTargetPassiveAction(const ActorHitResult& hit);
  HIDDEN static void calcPushSpeed(ActorHitResult& hit);
  HIDDEN static void calcPlayerDamage(ActorHitResult& hit);
  HIDDEN static void CalcPlayerHitEffect(ActorHitResult& hit);
  HIDDEN static void calcPlayerHitAudio(ActorHitResult& hit);
  // What comes of it
  HIDDEN static void PlayerHitPlayer_ProcResult(ActorHitResult& hit);  // both of the following
  HIDDEN static void procActorHitActorResult(ActorHitResult& hit);
  HIDDEN static void postProcActorHitActorResult(ActorHitResult& hit);
  // At certain stages
  HIDDEN static void attackerHitScriptCall(ActorHitResult& hit, PlayerHitResultCalcStage stage);
  HIDDEN static void addVictimBuffsAtStage(ActorHitResult& hit, ActionHitAddBuffStage stage);

  HIDDEN static Fp HitTimesOf(SkillDamageFixedPointWrap& row);  // over which it spreads its damage; at least one
  HIDDEN static bool Resists(const ActorHitResult& hit, ActorAttrResistance what);
  HIDDEN static bool IsMet(const Ref<ActionLogicConditionGroup>& conditions, ActorBase& actor);  // without any, always
};

}  // namespace zarn
