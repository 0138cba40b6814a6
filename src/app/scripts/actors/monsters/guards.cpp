/*
 * Sets up three kinds, of which "destroy_002" has the most logic: its FrontBehit sorts hits by
 * side. A hit from the front is weakened by StopAtShield and may set off a counter action, while
 * one from behind makes SprayThorns shoot. Both answers have a rest: the thorns keep their next
 * time in the script, the counter action uses the actor's countdown. "enemy" shoots at the floor
 * under an enemy instead.
 */
#include "app/scripts/actors/monsters/guards.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/timing.h"

namespace zarn {
namespace {

bool SprayThorns(ActorCall& c, Fp rest) {
  const Fp now = BattleBase::Cur->BattleTimeFp, face = c.actor->DirFp();
  const Ptr<ActorJs_destroy_002> self = c.As<ActorJs_destroy_002>();
  // While the thorns rest the hit counts as unanswered, hence true; after a spray the function
  // returns false.
  if (now < self->m_nextDefendCiReadyTime) return true;
  self->m_nextDefendCiReadyTime = now + rest;
  const Fp2 from = c.actor->PositionFp() + Fp2(face, 1);
  for (int i = 0; i < 4; ++i) {
    // Ranges from -0.2 to 0.8, so most thorns rise and a few dip.
    const Fp rise = BattleUtils::Random01() - Fp::Point2;
    const Ptr<BulletObj> thorn = Shoot(c.actor, {35700601, "jianci", from, {face, rise}});
    if (thorn) thorn->ChangeFaction(static_cast<int32_t>(ActorFaction::None));
  }
  return false;
}

void StopAtShield(ActorHitResult& hit, Fp reduction) {
  hit.BeHitType = BattleActorBehitType::Block;
  // A reduction of 0.3 leaves 0.7 of the damage; FrontBehit's default of 1 leaves none.
  hit.MultiplyTotalDamageScaleBy(Fp::One - reduction);
  hit.DestActionName.clear();
  hit.TargetSpeed = {};
  hit.HitFreeze->FreezeVictimGround = 0;
}

// False when it answers the hit, so that nothing else does.
bool FrontBehit(ActorCall& c) {
  const std::string action = c.p.GetS("action"), effect = c.p.GetS("effect");
  const Fp reduction = c.p.GetFp("damageReduction", 1), probability = c.p.GetFp("prob", 1), rest = c.p.GetFp("cd");
  const Fp offset = c.p.GetFp("offset_x"), thornRest = c.p.GetFp("ciCd", Fp::Point2);
  const bool needsDamage = c.p.GetB("checkDam");
  // An attacker with "3006" goes past both the shield and the thorns, unless this actor has
  // "3006_Res".
  if (!c.player || (FindBuff(c.attacker, "3006") && !FindBuff(c.actor, "3006_Res"))) return true;
  if (needsDamage && c.hit->DamageTotal() < 1) return true;

  const Fp face = c.actor->DirFp();
  const Fp edge = c.actor->PositionFp().x + offset * face;
  // Both the attacker's place and the direction of the attack must point to the back. Facing 1
  // with the edge at 5, an attacker at 3 and attack face 1 give 2 and 1, both above 0, so thorns
  // answer.
  if ((edge - c.attacker->PositionFp().x) * face > 0 && c.hit->AttackFace * face > 0) return SprayThorns(c, thornRest);

  StopAtShield(*c.hit, reduction);
  PlayEffect(c.actor, effect);
  // The damage is already reduced by now, so a block without a counter action still works as a
  // block.
  if (action.empty() || !ChanceOrEqual(probability) || c.actor->ActionCountDown->GetCountDown(action) > 0) return true;
  c.actor->ActionMgr->ChangeAction(action);
  // The rest begins only when the counter action really starts, not with each blocked hit.
  c.actor->ActionCountDown->SetCountDown(action, rest);
  c.hit->DestPassiveActionEnable = false;
  return false;
}

}  // namespace

void AddMonstersGuards(ScriptKinds& k) {
  k["conductor"] = {.trace = {.map = 3058, .born = 3057}};
  k["destroy_002"] = {.trace = {.map = 3062, .gone = 3061}, .gone = {ClearToKept}};
  k["destroy_002"].functions("FrontBehit", "bullet 35700601") = FrontBehit;

  k["enemy"] = {.trace = {.map = 3096, .gone = 3095}, .gone = {ClearToKept}};
  k["enemy"] += ThornRows();
  k["enemy"].functions("SummonBullets", "buff $buff") = [](ActorCall& c) {
    const Fp damage = c.p.GetFp("dam");
    const std::string action = c.p.GetS("act");
    // Without a floor found under an enemy nothing is shot.
    if (const Spot floor = UnderEnemy(c, 20)) Shoot(c.actor, {800002, action, floor, {}, damage, LastSkill(c.player)});
  };
}

}  // namespace zarn
