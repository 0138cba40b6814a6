/*
 * Carries out what was decided for a hit. procActorHitActorResult turns and hurts the target, then
 * makes it react and shows effects, vibration, freeze, shaking and armour.
 * postProcActorHitActorResult follows once that is done: it notifies both sides, advances the
 * combo, kills a target without hit points and shows the numbers. The two share the
 * ActorHitResult, which the first still changes, for example when death or armour replaces the
 * reaction.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/effect_items.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_delay_actions.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_fx_container.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/hits/battle_damage.h"
#include "app/battle/hits/hit_refusal.h"
#include "app/battle/overhead/damage_num_ui.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_grab.h"
#include "app/battle/player/player_obj.h"
#include "app/input/game_input_manager.h"
#include "config/xlsx_fixed_point/skill_damage.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Marks every push made here, so that a later push from armour can stop one that is still running.
constexpr const char* hitBackTag = "HitBack";

// The delta is in world directions, so callers have to apply the face themselves.
void PushBack(ActorBase& target, Fp2 delta, Fp duration, bool canInterrupt) {
  const auto motion = MakeOwn<AddMotionData>();
  motion->MotionType = AddMotionType::Ease;
  motion->DeltaX = delta.x;
  motion->DeltaY = delta.y;
  motion->IsGlobalDelta = true;
  motion->CanInterrupt = canInterrupt;
  motion->DurationEx = duration;
  motion->Tag = hitBackTag;
  motion->IsActiveAction = false;
  target.MotionMgr->CreateMotion(motion);
}

// Resistance is tested first, because a resisted hit has no damage either and would be reported as
// NoDamage. shieldBefore has to be read before the damage is dealt, or a shield that took the hit
// couldn't be recognised.
HitRefusal WhyHarmless(const ActorHitResult& hit, Fp shieldBefore) {
  if (hit.DamageType == ActorCriticalDamageType::ElementResisted) return HitRefusal::ElementResisted;
  if (hit.DamageTotal() <= Fp::Zero) return HitRefusal::NoDamage;
  return hit.Target->Attr->Shield() < shieldBefore ? HitRefusal::ShieldTookIt : HitRefusal::KeepsHitPoints;
}

// The numbers of the battle's window, if they are to tell of this hit.
Ptr<DamageNumUIRoot> NumbersFor(const ActorHitResult& hit) {
  const Ptr<ActorBase> root = hit.Attacker ? hit.Attacker->RootCaster() : nullptr;
  const bool isShown = hit.DamageNumberEnable && root && BattleUtils::ShouldShowDamageNumber(root, hit.Target);
  return isShown ? DamageNumUIRoot::Cur() : nullptr;
}

// Only targets of the Player faction get this display. Clearing the flag afterwards keeps
// postProcActorHitActorResult from showing a second number for the same hit.
void ShowHeldOff(ActorHitResult& hit) {
  if (hit.Target->Faction != static_cast<int32_t>(ActorFaction::Player)) return;
  if (const auto numbers = NumbersFor(hit)) numbers->ShowHeldOff(hit);
  hit.DamageNumberEnable = false;
}

// Whether the hit hurt is judged by comparing hit points before and after, since DealDamage may
// leave them as they were. The statistics are told of the loss in either case, with the full
// amount of the hit.
void TakeHitPoints(ActorHitResult& hit) {
  const ActorHpLoss loss{.Attacker = hit.Attacker,
                         .Reason = PlayerHPChangeReason::Hit,
                         .HPDelta = -hit.DamageTotal(),
                         .Element = hit.DamageElement()};
  const Fp before = hit.Target->Attr->HP(), shieldBefore = hit.Target->Attr->Shield();
  hit.Target->DealDamage(loss);
  if (hit.Target->Attr->HP() == before) {
    const HitRefusal why = WhyHarmless(hit, shieldBefore);
    RefuseHit(hit.Attacker, hit.Target, why);
    if (why == HitRefusal::ShieldTookIt) ShowHeldOff(hit);
  }
  if (BattleBase::Cur && BattleBase::Cur->Statistics) {
    BattleBase::Cur->Statistics->OnActorDamage(hit.Target->AsPlayer(), loss);
  }
}

void ForgetReaction(ActorHitResult& hit) {
  hit.DestActionType = ActionType::None;
  hit.DestActionName.clear();
}

// Needs the hit points after the damage. While the target lives, anything but a normal hit drops
// the reaction, which is what lets React push an armoured target. Once it is dead armour no longer
// counts, and the death action replaces the reaction.
void ChooseFinalReaction(ActorHitResult& hit) {
  if (!hit.DestPassiveActionEnable) ForgetReaction(hit);
  if (hit.Target->Attr->IsHPZero()) hit.IsDead = true;
  if (!hit.IsDead) {
    if (hit.BeHitType != BattleActorBehitType::NormalHit) ForgetReaction(hit);
    return;
  }
  // Here the attribute permits something: a target that has it may die in its flying reaction
  // instead of the usual death action.
  const bool mayFly =
      BattleDamage::Resists(hit, ActorAttrResistance::AllowPushBackDead) && hit.DestActionType != ActionType::Passive;
  if (!mayFly && hit.Target->ActionMgr) hit.DestActionName = hit.Target->ActionMgr->CurrentDeadAction();
}

void React(ActorHitResult& hit) {
  ActorBase& target = *hit.Target;
  // Has to precede the new action, or it would wipe out the start velocity given there.
  if (hit.HitData->Victim->ClearOldSpeed) target.ActorPosition->ForceSetCurrentPhysicsVelocity({});
  if (!hit.DestActionName.empty()) {
    target.ActionMgr->ChangeActionByParams({.Name = hit.DestActionName, .StartVelocity = hit.TargetSpeed});
  } else if (hit.BeHitType == BattleActorBehitType::Armored) {
    // Armour lets the target slide only sideways. The speed is turned into a distance by the two
    // constants, and a slide too small to notice is left out.
    hit.TargetBePushSpeed.y = 0;
    hit.TargetBePushSpeed.x *= ActorDefine::ArmorHitBackDistanceR * ActorDefine::ArmorHitBackSpeedToDistanceR;
    if (Fp::Abs(hit.TargetBePushSpeed.x) <= Fp::Point01 || !target.MotionMgr) return;
    // Stops the slide of an earlier hit, so that quick hits don't add up.
    target.MotionMgr->StopByTag(hitBackTag);
    PushBack(target, hit.TargetBePushSpeed, Fp::Point2, false);
  }
}

// The effect needs both a chosen configuration and HitEffEnable. A sound with a time above zero is
// left to the target's delayed actions and is dropped if it has none.
void ShowEffects(ActorHitResult& hit) {
  ActorBase& target = *hit.Target;
  if (hit.HitEff.HitEffConf && hit.HitEffEnable && target.EffectMgr()) {
    target.EffectMgr()->StartHitEffect(hit.HitEff.HitEffConf, hit.HitEff.HitPos, hit.HitEff.DirType, hit.AttackFace,
                                       hit.Attacker);
  }
  const List<Ref<SonavoxAudio>> audios = hit.HitAudios;
  for (const Ref<SonavoxAudio>& audio : audios) {
    if (audio->Time <= 0) target.PlayAudio(audio->Cue);
    else if (target.ActorDelayActions) target.ActorDelayActions->AddDelayedAudio(audio->Time, audio->Cue);
  }
}

// The strength falls off by the place of the attacker itself, which for a bullet is where the
// bullet is, while the device is that of its root caster. Without an input, player 0 is used.
void Vibrate(const ActorHitResult& hit) {
  if (!hit.Attacker || !hit.SkillDamageConf || hit.SkillDamageConf->VibrateName().empty()) return;
  const auto input = GameInputManager::Instance();
  if (!input || !input->VibrationRunner() || !PvpDefine::EnableVibration(hit.Attacker->AsPlayer())) return;
  const Ptr<ActorBase> root = hit.Attacker->RootCaster();
  const int32_t playerId = root && root->Input ? root->Input->PlayerId() : 0;
  const Vector2 place = hit.Attacker->Position();
  input->VibrationRunner()->Execute(playerId, Plexin::Extensions::VibrationChannel::Hit, hit.SkillDamageConf->VibrateName(),
                                    BattleUtils::CalcVibrationFallOff(place.x, place.y));
}

Fp armorFreezeTimeModify(Fp time) {
  FSP_TRACK(455);
  return time > Fp::Zero ? time * ActorDefine::ArmorHurtFreezeTimeMul + ActorDefine::ArmorHurtFreezeTimeAdd : time;
}

// Runs after React, so the target's state already reflects the reaction: one that this hit throws
// up gets the flying times, although it stood when it was struck.
void FreezeBoth(const ActorHitResult& hit) {
  const ActorHitFreezeResult& freeze = *hit.HitFreeze;
  if (hit.Attacker && freeze.FreezeAttacker > Fp::Zero && hit.Attacker->ActorTimingCtrl) {
    hit.Attacker->ActorTimingCtrl->SetHurtFreeze(freeze.FreezeAttacker, freeze.FreezeAttackerMotion);
  }
  ActorBase& target = *hit.Target;
  const bool flies = target.ActorPosition->IsOffGround ||
                     (target.ActionMgr && target.ActionMgr->CurrentActionType() == ActionType::PassiveFly);
  Fp time = flies ? freeze.FreezeVictimFlying : freeze.FreezeVictimGround;
  Fp motionTime = flies ? freeze.FreezeVictimFlyingMotion : freeze.FreezeVictimGroundMotion;
  if (time <= Fp::Zero || !target.ActorTimingCtrl) return;

  const Ptr<PlayerObj> player = target.AsPlayer();
  const bool isMonster = player && player->IsMonster();
  // Only armoured monsters are held longer, and either the target's attribute or the skill's row
  // can forbid it. The motion time isn't lengthened.
  const bool isLonger = isMonster && hit.BeHitType == BattleActorBehitType::Armored &&
                        !BattleDamage::Resists(hit, ActorAttrResistance::NoArmorFreezeAdd) &&
                        (!hit.SkillDamageConf || hit.SkillDamageConf->NoArmoredFreezeAdd() == 0);
  if (isLonger) time = armorFreezeTimeModify(time);
  // Caps the freeze of players on the ground, so that long freezes meant for monsters don't hold
  // them. In the air the times stay whole.
  if (!flies && player && !isMonster) {
    time = MathFp::min(time, Fp::Point3);
    motionTime = MathFp::min(motionTime, Fp::Point3);
  }
  target.ActorTimingCtrl->SetHurtFreeze(time, motionTime);
}

// Positive leads away from the attacker, negative towards it. A distance of 3 with 5 wanted gives
// 2 times ratio.x, and a distance of 8 gives -3 times ratio.y. A ratio of 1 covers the whole way,
// 0 none of it.
Fp WayTo(Fp distance, Fp wanted, Fp2 ratio) {
  const Fp tooFar = distance - wanted;
  return -tooFar * (tooFar < Fp::Zero ? ratio.x : ratio.y);
}

// Brings the target to the distance that suits the attack.
void AdaptDistance(const ActorHitResult& hit) {
  // Armoured targets hold their ground, so only normal hits go on.
  const Ref<VictimDistanceAdapt>& adapt = hit.HitData->Victim->DistAdapt;
  if (hit.BeHitType != BattleActorBehitType::NormalHit || !adapt || !hit.Attacker) return;
  const Fp2 apart = hit.Target->PositionFp() - hit.Attacker->PositionFp();
  Fp2 way;
  if (adapt->Enable && !BattleDamage::Resists(hit, ActorAttrResistance::NoHitBack)) {
    const Fp wanted = BattleUtils::RandomRange(adapt->RandomDistanceRef.x, adapt->RandomDistanceRef.y);
    // Multiplying by the face gives the distance in front of the attacker, and doing so again
    // turns the way back into world directions. With face -1 and the target at -3, the distance is
    // 3; if 5 is wanted at ratio 1, the way is 2 * -1 = -2, further to the left.
    const Fp face = hit.Attacker->DirFp();
    way.x = WayTo(apart.x * face, wanted, adapt->PushRatioLeftAndRight) * face;
  }
  if (adapt->EnableY && !BattleDamage::Resists(hit, ActorAttrResistance::NoHitFly)) {
    const Fp wanted = BattleUtils::RandomRange(adapt->RandomDistanceRefY.x, adapt->RandomDistanceRefY.y);
    way.y = WayTo(apart.y, wanted, adapt->PushRatioY);
  }
  if (hit.Target->BuffMgr) way = way * hit.Target->BuffMgr->BuffAttr.HitDistAdaptRatioMul;
  if (way != Fp2::zero && hit.Target->MotionMgr) PushBack(*hit.Target, way, adapt->Duration, true);
}

void ShakeAndFlash(const ActorHitResult& hit) {
  const ActorShakeBodyData& shake = hit.HitData->Victim->ShakeBody;
  if (shake.Duration > 0 && hit.Target->ActorModel) {
    hit.Target->ActorModel->ShakeBody(shake.Delta.x, shake.Delta.y, shake.Duration);
  }
  AdaptDistance(hit);
  const Ptr<BattleBase> battle = BattleBase::Cur;
  const Ptr<CameraDirector> camera = battle ? battle->CameraDirector() : nullptr;
  if (camera && hit.Attacker && hit.HitData->CamShake && PvpDefine::EnableCameraShake(hit.Attacker->AsPlayer())) {
    camera->ShakeBy(*hit.HitData->CamShake);
  }
  // Damage of one or less doesn't flash.
  if (hit.DamageTotal() > Fp::One) BattleFxContainer::ShowHurt(*hit.Target);
}

// A held hit shows the armour effect of the monster or hero. A normal hit on a monster whose
// armour was at least Solid shows it breaking; the small tolerance lets a value just under Solid
// count.
void ShowArmor(const ActorHitResult& hit) {
  const Ptr<PlayerObj> target = hit.Target->AsPlayer();
  if (!target || !target->EffectMgr()) return;
  const bool isMonster = target->TagMgr->HasTag("Monster");
  if (hit.BeHitType == BattleActorBehitType::Armored) {
    const bool isGrabbed = target->Grab && target->Grab->IsGrabbed();
    if ((isMonster || target->TagMgr->HasTag("Boss")) && !isGrabbed) ActorUtil::MonsterArmorBehitFx(target);
    else if (target->PlayerObjType == PlayerObjType::MainHero) ActorUtil::HeroArmorBehitFx(target);
  } else if (hit.BeHitType == BattleActorBehitType::NormalHit && isMonster &&
             hit.BehitArmorType > Fp(static_cast<int32_t>(ArmorType::Solid)) - Fp::Point01) {
    ActorUtil::MonsterArmorBreakFx(hit.Attacker ? hit.Attacker->RootCaster() : nullptr, target);
  }
}

void Kill(const ActorHitResult& hit) {
  const Ptr<PlayerObj> player = hit.Target->AsPlayer();
  const ActorDieEffectAndPrior& effect = hit.HitData->Victim->DieEffect;
  // Set before OnHPZero, so that the effect is already there when the death is handled.
  if (player && effect.IsValid()) player->DieEffectBeHit = effect;
  hit.Target->OnHPZero(true, true, hit.Attacker);
  if (player) player->StopAI(false);
}

}  // namespace

// Hit points go before the reaction, since a deadly hit needs another one. The buffs lie in
// between: they can't change this damage any more, but what they do to the target counts for its
// reaction.
void BattleDamage::procActorHitActorResult(ActorHitResult& hit) {
  FSP_TRACK(71);
  // A face of zero names no side, so the target keeps its own.
  if (hit.TargetHitTurnFace != Fp::Zero) hit.Target->SetDirFp(hit.TargetHitTurnFace);
  TakeHitPoints(hit);
  addVictimBuffsAtStage(hit, ActionHitAddBuffStage::Default);
  ChooseFinalReaction(hit);
  React(hit);
  ShowEffects(hit);
  Vibrate(hit);
  FreezeBoth(hit);
  ShakeAndFlash(hit);
  ShowArmor(hit);
}

// The hooks called here may change the hit or either side, so the steps after them read the state
// afresh.
void BattleDamage::postProcActorHitActorResult(ActorHitResult& hit) {
  FSP_TRACK(72);
  if (!hit.Target) return;
  hit.Target->NotifyBeHit(&hit);
  if (hit.Attacker) hit.Attacker->NotifyHitOther(&hit, 0);
  const Ptr<ActorBase> root = hit.Attacker ? hit.Attacker->RootCaster() : nullptr;
  const Ptr<PlayerObj> player = root ? root->AsPlayer() : nullptr;
  if (player && player->Combo) player->Combo->ProcPlayerCombo(&hit);
  attackerHitScriptCall(hit, PlayerHitResultCalcStage::PostHit);
  // Asks for the hit points again instead of trusting IsDead: a target that a hook has healed
  // survives, and one that a hook has finished off dies here.
  if (hit.Target && hit.Target->Attr->IsHPZero()) Kill(hit);
  if (const auto numbers = NumbersFor(hit)) numbers->ShowHitResult(&hit);
}

}  // namespace zarn
