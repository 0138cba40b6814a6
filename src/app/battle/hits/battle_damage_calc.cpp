/*
 * Decides what a hit will do and writes it into the ActorHitResult, without yet moving or hurting
 * the target. calcAttackFace has to run before calcPlayerHitResult, because turning and pushing
 * both depend on the attack's direction. calcPlayerHitResult then goes through the steps in a
 * fixed order, in which later ones read what earlier ones stored: the damage type and armour
 * first, then the reaction, its speed, the amount, and last the effect and sounds.
 */
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/items/effect_items.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/hits/battle_damage.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_obj.h"
#include "math/physics/physics_utility.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Physics type 0 has the centre at hand in CenterPos; for the others it is taken from the box's
// computed bounds.
Fp CenterX(const HitBox& box) {
  if (PhysicsUtility::PhysicsType == 0) return Fp(box.CenterPos().x);
  Fp2 center, size;
  box.GetCenterAndSize(center, size);
  return center.x;
}

// Gives the horizontal direction in which the hit drives. Expand drives away from the middle of
// the box, so a target at 5 with the middle at 3 gets 1; without a box the attacker's own position
// is the middle. SpeedDir follows the attacker's last movement instead of its face.
Fp AttackFace(const ActorHitResult& hit) {
  const ActorBase& attacker = *hit.Attacker;
  switch (hit.HitData->HitBoxDir) {
    case ActionHitboxAttackDir::Expand: {
      const Fp center = hit.AttackBox ? CenterX(*hit.AttackBox) : attacker.PositionFp().x;
      return Fp(Fp::Sign(hit.Target->PositionFp().x - center));
    }
    case ActionHitboxAttackDir::ReverseDir: return -attacker.DirFp();
    case ActionHitboxAttackDir::SpeedDir: return Fp(Fp::Sign(attacker.ActorPosition->PositionDeltaFromLastFrame().x));
    case ActionHitboxAttackDir::Front: break;
  }
  return attacker.DirFp();
}

// The times are copied before they are scaled, so the hit data keeps its own values for the next
// hit. Only the victim's times grow: with HurtFreezeRAdd at 0.5, a time of 0.2 becomes 0.3, while
// the attacker's stays.
void FindFreeze(ActorHitResult& hit) {
  ActorHitFreezeResult& freeze = *hit.HitFreeze;
  freeze.CopyFrom(hit.HitData->HitFreezeN);
  if (!hit.Target->BuffMgr) return;
  const Fp scale = Fp::One + hit.Target->BuffMgr->BuffAttr.HurtFreezeRAdd;
  for (Fp* time : {&freeze.FreezeVictimGround, &freeze.FreezeVictimGroundMotion, &freeze.FreezeVictimFlying,
                   &freeze.FreezeVictimFlyingMotion}) {
    *time = *time * scale;
  }
}

Ptr<GameActionLogic> ActionOf(const ActorBase& actor) { return actor.ActionMgr ? actor.ActionMgr->CurrentAction : nullptr; }

bool IsThrown(ActionType type) { return type == ActionType::PassiveFly || type == ActionType::PassiveLie; }

// One of several is drawn; names that the target doesn't have are left out.
Ptr<GameActionLogic> ChooseReaction(const ActorHitResult& hit) {
  const Ptr<ActionLogicGroup> actions = hit.Target->ActionMgr->ActionGroup();
  const VictimData& victim = *hit.HitData->Victim;
  if (victim.RandomActions.size() >= 2) {
    // Missing names are dropped before the draw, so they don't cost the hit its reaction. A name
    // that is listed twice is twice as likely.
    List<Ptr<GameActionLogic>> candidates;
    for (const std::string& name : victim.RandomActions) {
      if (const Ptr<GameActionLogic> action = actions->FindAction(name)) candidates.push_back(action);
    }
    return candidates.empty() ? nullptr : candidates[BattleUtils::RandomRangeInt(0, candidates.Count())];
  }
  // A list with a single name takes precedence over Action.
  const std::string& name = victim.RandomActions.empty() ? victim.Action : victim.RandomActions[0];
  if (name.empty()) return {};
  const Ptr<GameActionLogic> action = actions->FindAction(name);
  // An empty name means that no reaction is wanted and returned above; only a name that can't be
  // found is logged.
  if (!action && hit.Target->Logger) hit.Target->Logger->Log("hit", "victim action not found: " + name);
  return action;
}

}  // namespace

void BattleDamage::calcAttackFace(ActorHitResult& hit) {
  FSP_TRACK(65);
  if (!hit.Attacker) return;
  // Has to be noted before procActorHitActorResult turns the target.
  hit.TargetFaceBeforeHit = hit.Target->DirFp();
  hit.AttackFace = AttackFace(hit);
}

// The order matters: calcTargetFace needs the armour result, calcTargetPassiveAction the damage
// type, calcPushSpeed the name of the reaction, and calcPlayerDamage whether the hit is critical.
void BattleDamage::calcPlayerHitResult(ActorHitResult& hit, Ptr<PlayerObj> player) {
  FSP_TRACK(66);
  hit.DestActionName.clear();
  hit.SpecFlag = 0;
  calcDamageType(hit, player);
  calcArmor(hit);
  calcTargetFace(hit);
  FindFreeze(hit);
  hit.DestActionName = calcTargetPassiveAction(hit);
  calcPushSpeed(hit);
  calcPlayerDamage(hit);
  CalcPlayerHitEffect(hit);
  calcPlayerHitAudio(hit);
  // The number that this hit would bring the combo to; the combo itself is left alone until
  // postProcActorHitActorResult.
  if (player && player->Combo && !hit.HitData->Victim->NoCombo) hit.ComboNum = player->Combo->ComboNum + 1;
}

// Armour holds only when it exceeds the break value. Armour 3 against a break of 1 plus 1 from
// buffs leaves 1, so the hit is Armored; against a break of 3 it leaves 0 and the hit is normal.
// The lower bound is applied after the addition.
void BattleDamage::calcArmor(ActorHitResult& hit) {
  FSP_TRACK(452);
  Fp armorBreak(static_cast<int32_t>(hit.HitData->ArmorBreak));
  if (hit.Attacker && hit.Attacker->BuffMgr) {
    const PlayerBuffAttr& attr = hit.Attacker->BuffMgr->BuffAttr;
    armorBreak = MathFp::max(armorBreak + attr.AntiArmorAdd, attr.AntiArmorLowerBound);
  }
  hit.BehitArmorType = hit.Target->GetArmorType();
  hit.DeltaArmorType = hit.BehitArmorType - armorBreak;
  hit.BeHitType = hit.DeltaArmorType > Fp::Zero ? BattleActorBehitType::Armored : BattleActorBehitType::NormalHit;
}

// With an attack face of 1, BackToAttackDir turns the target to 1 and FaceAttackDir to -1. Armour
// or NoHitTurn keeps the face that it has.
void BattleDamage::calcTargetFace(ActorHitResult& hit) {
  FSP_TRACK(453);
  const bool turns = hit.BeHitType == BattleActorBehitType::NormalHit && !Resists(hit, ActorAttrResistance::NoHitTurn);
  const ActionHitVictimTurnType type = turns ? hit.HitData->Victim->TurnType : ActionHitVictimTurnType::DontTurn;
  switch (type) {
    case ActionHitVictimTurnType::BackToAttackDir: hit.TargetHitTurnFace = hit.AttackFace; break;
    case ActionHitVictimTurnType::FaceAttackDir: hit.TargetHitTurnFace = -hit.AttackFace; break;
    case ActionHitVictimTurnType::DontTurn: hit.TargetHitTurnFace = hit.Target->DirFp(); break;
  }
}

// An empty name means no reaction. It is returned when no player is behind the hit, when the
// target has no actions, or when the chosen one isn't found.
std::string BattleDamage::calcTargetPassiveAction(const ActorHitResult& hit) {
  FSP_TRACK(67);
  if (hit.DamageType == ActorCriticalDamageType::None) return {};
  if (!hit.Target->ActionMgr || !hit.Target->ActionMgr->ActionGroup()) return {};
  Ptr<GameActionLogic> reaction = ChooseReaction(hit);
  if (!reaction) return {};
  const bool staysDown = Resists(hit, ActorAttrResistance::NoHitFly);
  // A target that can't be thrown gets a hit-back action instead; if it has none, the throwing
  // reaction remains.
  if (IsThrown(reaction->ActionType) && staysDown) {
    if (const Ptr<GameActionLogic> back = hit.Target->ActionMgr->GetRandomHitBackAction()) reaction = back;
  }
  // A target in the air or already thrown can't play a standing reaction, so it gets "push_back"
  // instead. On the ground the same hit keeps the reaction's own name.
  const bool stands = !hit.Target->ActorPosition->IsOffGround && !IsThrown(hit.Target->ActionMgr->CurrentActionType());
  return IsThrown(reaction->ActionType) || stands || staysDown ? reaction->Name : "push_back";
}

void BattleDamage::calcPushSpeed(ActorHitResult& hit) {
  FSP_TRACK(68);
  const VictimData& victim = *hit.HitData->Victim;
  Fp2 ratio = Fp2::one;
  if (hit.Target->BuffMgr) ratio += hit.Target->BuffMgr->BuffAttr.HitFlySpeedRatioAdd;
  Fp2 speed = victim.Speed;
  // The spread goes both ways: a speed of 5 with a spread of 1 ends between 4 and 6. Nothing is
  // drawn for a spread of zero.
  if (victim.SpeedRand.x != Fp::Zero) speed.x += BattleUtils::RandomRange(-victim.SpeedRand.x, victim.SpeedRand.x);
  if (victim.SpeedRand.y != Fp::Zero) speed.y += BattleUtils::RandomRange(-victim.SpeedRand.y, victim.SpeedRand.y);

  // The data gives speeds for an attack to the right, so a speed of 5 with face -1 and ratio 1.2
  // becomes -6. A bullet pushes along its own flight instead, with the x speed as its strength in
  // both axes.
  if (victim.PushDirType == ActorHitPushSpeedType::AttackFace) {
    const Fp face(static_cast<int32_t>(hit.AttackFace));
    hit.TargetBePushSpeed = {speed.x * face * ratio.x, speed.y * ratio.y};
  } else if (const Ptr<BulletObj> bullet = hit.Attacker->AsBullet()) {
    hit.TargetBePushSpeed = bullet->GetDir2() * (speed.x * ratio.x);
  }

  const Ptr<ActionLogicGroup> actions = hit.Target->ActionMgr ? hit.Target->ActionMgr->ActionGroup() : nullptr;
  const Ptr<GameActionLogic> reaction = actions ? actions->FindAction(hit.DestActionName) : nullptr;
  // Everything but a Passive reaction counts as flying and keeps its vertical speed. Otherwise,
  // also without a reaction, TargetSpeed is only horizontal, while TargetBePushSpeed stays whole.
  const bool flies = reaction && reaction->ActionType != ActionType::Passive;
  hit.DestActionType = flies ? ActionType::PassiveFly : ActionType::Passive;
  hit.TargetSpeed = flies ? hit.TargetBePushSpeed : Fp2(hit.TargetBePushSpeed.x, 0);
}

void BattleDamage::CalcPlayerHitEffect(ActorHitResult& hit) {
  FSP_TRACK(69);
  hit.HitEff.Reset();
  if (!hit.Attacker) return;
  Ref<EffectObjectData>& chosen = hit.HitEff.HitEffConf;
  if (const Ptr<GameActionLogic> action = ActionOf(*hit.Attacker)) {
    // There is no break, so the last effect whose conditions are met wins.
    for (const Ref<EffectObjectData>& effect : action->HitEffects) {
      if (IsMet(effect->ConditionGroup, *hit.Attacker)) chosen = effect;
    }
    if (chosen) hit.HitEff.DirType = action->HitEffDirType;
  }
  // The place is found even without an effect, at the target's centre.
  const Fp2 place = hit.Target->GetGlobalPosByBindPosType(chosen ? chosen->BindPos : ActorBindPos::Center);
  hit.HitEff.HitPos = {static_cast<float>(place.x), static_cast<float>(place.y)};
  if (hit.Target->ActorModel) hit.HitEff.HitBind = hit.Target->ActorModel->VisualTransform;
}

void BattleDamage::calcPlayerHitAudio(ActorHitResult& hit) {
  FSP_TRACK(454);
  const Ptr<GameActionLogic> action = hit.Attacker ? ActionOf(*hit.Attacker) : nullptr;
  // An action without sounds leaves the hit's own list as it is; only an action that has some
  // replaces it.
  if (!action || action->HitAudios.empty()) return;
  hit.HitAudios.clear();
  // Comes after the clearing, so such a hit ends up without sounds.
  if (hit.HitData->SkipActionHitAudio) return;
  for (const Ref<SonavoxAudio>& audio : action->HitAudios) {
    if (IsMet(audio->ConditionGroup, *hit.Attacker)) hit.HitAudios.push_back(audio);
  }
}

}  // namespace zarn
