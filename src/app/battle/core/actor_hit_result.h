#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

class SonavoxAudio;

// How long a hit stops the actions and the motions of both sides.
class ActorHitFreezeResult : public Object {
 public:
  Fp FreezeVictimGround, FreezeVictimGroundMotion;
  Fp FreezeVictimFlying, FreezeVictimFlyingMotion;
  Fp FreezeAttacker, FreezeAttackerMotion;

  void Clear() { *this = {}; }
  void CopyFrom(const FreezeData_N& data);
  HIDDEN void CopyFrom(const ActorHitFreezeResult& other) { *this = other; }
};

// What the damage of a hit is made of.
class ActorHitResultDamageDetail : public Object {
 public:
  Fp AttackBase, SkillDamageMul, SkillBuffMul, CriMul;
  Fp DamageBase;   // after these factors
  Fp DamageScale;  // of the hit, whatever its skill
  Fp PhysicalDamageAddByAttr, PhsycalDamageTotal;
  zarn::DamageCalcType DamageCalcType = zarn::DamageCalcType::ActorAtk;
  EAttrElementType ElementType = EAttrElementType::None;
  Fp ElementDamage;
  bool IsElementWeakness = false;  // for scripts
  Fp BuffAddDamRate, BuffReduceDamRate, BuffAddDamByActorTag;
  Fp ScriptAddSpecialDamR;         // for scripts

  void Reset() { *this = {}; }
  Ref<ActorHitResultDamageDetail> Clone() const { return MakeRef<ActorHitResultDamageDetail>(*this); }
};

// A hit on its way through its stages. Buffs, triggers, actions and scripts of both sides read and change it.
// Records are reused: who takes one with `New` gives it back with `Recycle`, once.
class ActorHitResult : public Object {
 public:
  Ptr<ActorBase> Attacker, Target;
  Ptr<HitBox> AttackBox;              // grabs and forced hits have no boxes
  Ptr<zarn::BehitBox> BehitBox;
  BattleActorBehitType BeHitType = BattleActorBehitType::NotHit;
  Ref<ActionHitData> HitData;
  ActorCriticalDamageType DamageType = ActorCriticalDamageType::None;
  Ref<SkillDamageFixedPointWrap> SkillDamageConf;  // what prices the hit; may be missing
  SkillStartSrcState Ssss;
  Fp IncomingDamageScale = 1;
  Ref<ActorHitResultDamageDetail> DamageDetail = MakeRef<ActorHitResultDamageDetail>();
  Fp AttackFace;                      // to which side: -1 or 1
  Fp TargetFaceBeforeHit, TargetHitTurnFace;
  // How the target reacts
  bool DestPassiveActionEnable = true;
  ActionType DestActionType = ActionType::None;
  std::string DestActionName;
  bool IsDead = false;
  int32_t SpecFlag = 0, AttBoxGroup = 0;  // for hooks and scripts
  // What is seen and heard
  bool HitEffEnable = true;
  PlayerHitResultEffectParams HitEff;
  bool DamageNumberEnable = true;
  List<Ref<SonavoxAudio>> HitAudios;
  Fp2 TargetBePushSpeed, TargetSpeed;
  Fp BehitArmorType, DeltaArmorType;  // the armour, and what is left of it; above 0 the target stands firm
  int32_t ComboNum = 0;               // of the attacker, with this hit
  Ref<ActorHitFreezeResult> HitFreeze = MakeRef<ActorHitFreezeResult>();
  bool NotifyActionHitEvents = true, NotifyBuffHitEvents = true;
  ActorDamageModResult DamageModifyResult;
  bool SkipAddBehitTimes = false;

  static inline List<Ref<ActorHitResult>> s_Pool;

  static Ref<ActorHitResult> New();
  void Reset();
  void Recycle();
  Ref<ActorHitResult> Clone() const;
  // Both share the detail of the damage from now on.
  void CopyFrom(const ActorHitResult& other);
  void MultiplyTotalDamageScaleBy(Fp factor);

  PROPERTY Fp DamageTotal() const { return DamageDetail->PhsycalDamageTotal + DamageDetail->ElementDamage; }
  PROPERTY EAttrElementType DamageElement() const { return DamageDetail->ElementType; }
  PROPERTY int32_t SkillGroup() const;
  PROPERTY int32_t BehitBoxIndex() const;  // -1 without a box
  std::string ToString() const;
};

}  // namespace zarn
