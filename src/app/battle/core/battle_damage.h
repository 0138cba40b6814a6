#pragma once

#include "app/battle/core/actor_hit_result.h"

namespace zarn {

// Resolves one hit: who is hit, how hard, and what becomes of both. Hooks of either side may change it on the
// way, and may start further hits.
class BattleDamage {
 public:
  // True when the hit has landed: also on armour, and when it was blocked.
  static bool ActorHitActor(Ptr<ActorBase> attacker, Ptr<ActorBase> target, Ref<ActionHitData> hitData,
                            Ptr<HitBox> attackBox, Ptr<BehitBox> behitBox,
                            Ref<SkillActivateFixedPointWrap> skillActivate, Ref<SkillDamageFixedPointWrap> skillDamage,
                            Fp damageScale);
  // An attack box has touched a body.
  HIDDEN static bool BoxHitsActor(Ptr<ActorBase> attacker, Ptr<ActorBase> target, Ptr<HitBox> attackBox,
                                  Ptr<BehitBox> behitBox);
};

// The steps of a hit, in their order. `player` is who attacks, or whose bullet does; there may be none.
namespace HitSteps {

// What the hit is going to be
void FindAttackFace(ActorHitResult& hit);
void Calculate(ActorHitResult& hit, Ptr<PlayerObj> player);  // all of the following
void FindDamageType(ActorHitResult& hit, Ptr<PlayerObj> player);
void FindReaction(ActorHitResult& hit);
void FindPushSpeed(ActorHitResult& hit);
void FindDamage(ActorHitResult& hit);
void FindEffects(ActorHitResult& hit);

// What comes of it
void Apply(ActorHitResult& hit);
void TellBoth(ActorHitResult& hit);

bool IsMet(const Ref<ActionLogicConditionGroup>& conditions, ActorBase& actor);  // without conditions, always

// At certain stages
void CallAttackerScripts(ActorHitResult& hit, PlayerHitResultCalcStage stage);
void AddVictimBuffs(ActorHitResult& hit, ActionHitAddBuffStage stage);

}  // namespace HitSteps
}  // namespace zarn
