/*
 * Manages the life of hit records: they are taken from a shared pool, filled, copied and scaled on
 * their way through a hit, and given back. Recycle resets a record before it enters the pool, so
 * New can hand it out as it is. A copy shares the damage detail with its source but has freeze
 * times of its own.
 */
#include "app/battle/core/actor_hit_result.h"

#include "app/battle/action/items/effect_items.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/core/battle_utils.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "config/xlsx_fixed_point/skill_damage.h"
#include "engine/core/format.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void ActorHitFreezeResult::CopyFrom(const FreezeData_N& data) {
  FSP_TRACK(1);
  FreezeVictimGround = data.FreezeVictimGround;
  FreezeVictimGroundMotion = data.FreezeVictimGroundMotion;
  FreezeVictimFlying = data.FreezeVictimFlying;
  FreezeVictimFlyingMotion = data.FreezeVictimFlyingMotion;
  FreezeAttacker = data.FreezeAttacker;
  FreezeAttackerMotion = data.FreezeAttackerMotion;
}

Ref<ActorHitResult> ActorHitResult::New() {
  FSP_TRACK(2);
  // The pool starts empty and grows only through Recycle, so a new record is made whenever more
  // are in use at once than were given back.
  if (s_Pool.empty()) return MakeRef<ActorHitResult>();
  Ref<ActorHitResult> record = s_Pool.back();
  s_Pool.pop_back();
  return record;
}

void ActorHitResult::Reset() {
  FSP_TRACK(3);
  Attacker = Target = nullptr;
  AttackBox = nullptr;
  BehitBox = nullptr;
  BeHitType = BattleActorBehitType::NotHit;
  HitData = nullptr;
  DamageType = ActorCriticalDamageType::None;
  SkillDamageConf = nullptr;
  Ssss.SetZero();
  IncomingDamageScale = 1;
  DamageDetail = MakeRef<ActorHitResultDamageDetail>();  // a copy may still have the old one
  AttackFace = TargetFaceBeforeHit = TargetHitTurnFace = 0;
  DestPassiveActionEnable = true;
  DestActionType = ActionType::None;
  DestActionName.clear();
  IsDead = false;
  SpecFlag = AttBoxGroup = 0;
  HitEffEnable = DamageNumberEnable = true;
  HitEff.Reset();
  HitAudios.clear();
  TargetBePushSpeed = TargetSpeed = {};
  BehitArmorType = DeltaArmorType = 0;
  ComboNum = 0;
  HitFreeze->Clear();
  NotifyActionHitEvents = NotifyBuffHitEvents = true;
  DamageModifyResult.Reset();
}

void ActorHitResult::Recycle() {
  // Resetting on the way in, not on the way out, keeps a waiting record from holding on to actors,
  // boxes and hit data.
  Reset();
  s_Pool.push_back(Ref<ActorHitResult>(this));
}

Ref<ActorHitResult> ActorHitResult::Clone() const {
  // The copy comes from the pool as well, so whoever asks for it has to recycle it separately from
  // the original.
  Ref<ActorHitResult> copy = New();
  copy->CopyFrom(*this);
  return copy;
}

void ActorHitResult::CopyFrom(const ActorHitResult& other) {
  FSP_TRACK(4);
  Attacker = other.Attacker;
  Target = other.Target;
  AttackBox = other.AttackBox;
  BehitBox = other.BehitBox;
  BeHitType = other.BeHitType;
  HitData = other.HitData;
  DamageType = other.DamageType;
  SkillDamageConf = other.SkillDamageConf;
  Ssss = other.Ssss;
  // Only the reference is copied. A later change to the detail shows in both records, until Reset
  // gives one of them a new detail.
  DamageDetail = other.DamageDetail;
  AttackFace = other.AttackFace;
  TargetFaceBeforeHit = other.TargetFaceBeforeHit;
  TargetHitTurnFace = other.TargetHitTurnFace;
  HitEffEnable = other.HitEffEnable;
  HitEff = other.HitEff;
  DamageNumberEnable = other.DamageNumberEnable;
  DestActionName = other.DestActionName;
  IsDead = other.IsDead;
  SpecFlag = other.SpecFlag;
  AttBoxGroup = other.AttBoxGroup;
  TargetSpeed = other.TargetSpeed;
  TargetBePushSpeed = other.TargetBePushSpeed;
  BehitArmorType = other.BehitArmorType;
  DeltaArmorType = other.DeltaArmorType;
  ComboNum = other.ComboNum;
  NotifyActionHitEvents = other.NotifyActionHitEvents;
  NotifyBuffHitEvents = other.NotifyBuffHitEvents;
  DamageModifyResult = other.DamageModifyResult;
  // Copied by value into this record's own object, so Clear in Reset doesn't wipe the times of the
  // other record.
  HitFreeze->CopyFrom(*other.HitFreeze);
  HitAudios = other.HitAudios;
}

void ActorHitResult::MultiplyTotalDamageScaleBy(Fp factor) {
  FSP_TRACK(5, factor);
  // Only the two parts that DamageTotal adds up are scaled; the factors they came from stay as
  // they were. With 80 physical, 20 elemental and a factor of 0.5 the total goes from 100 to 40 +
  // 10 = 50. Records that share the detail change with it.
  DamageDetail->PhsycalDamageTotal = DamageDetail->PhsycalDamageTotal * factor;
  DamageDetail->ElementDamage = DamageDetail->ElementDamage * factor;
}

int32_t ActorHitResult::SkillGroup() const { return BattleUtils::SkillGroupIdMerge(SkillDamageConf, Ssss.SkillActivate); }

int32_t ActorHitResult::BehitBoxIndex() const { return BehitBox ? BehitBox->Index : -1; }

std::string ActorHitResult::ToString() const {
  const std::string text =
      Format("hitres: By={0},dam={1},action={2},TargetSpeed={3},SkActivate={4},skDam={5}",
             Attacker ? Attacker->ToString() : "", DamageTotal(), DestActionName, TargetSpeed,
             Ssss.SkillActivate ? Ssss.SkillActivate->Action() : "", SkillDamageConf ? SkillDamageConf->Action() : "");
  return text + (DamageType == ActorCriticalDamageType::Critical ? "Crit" : "") + " " + (IsDead ? "dead" : "");
}

}  // namespace zarn
