#pragma once

#include <array>
#include <string>

#include "app/battle/actor/actor_attr.h"
#include "app/battle/values.h"
#include "engine/core/list.h"
#include "host/commands/input_cmd.h"

namespace zarn {

// What all buffs of an actor add up to. Made anew whenever they change: neutral values first, then each
// effect adds its part in the order of the list.
class PlayerBuffAttr : public Object {
 public:
  static constexpr int32_t ElementCount = static_cast<int32_t>(EAttrElementType::Count);
  static constexpr int32_t SkillGroupCount = static_cast<int32_t>(PlayerSkillGroup::Count);
  static constexpr int32_t ResistanceCount = static_cast<int32_t>(ActorAttrResistance::Count);
  using ByElement = std::array<Fp, ElementCount>;
  using ByMpSlot = std::array<Fp, AttrSet::MpSlotCount>;

  Fp HPMax;
  ActorAttrBaseSet BasicAttr;
  Fp PassiveActTimeRatioModify, PassiveMotionTimeRatioModify;
  Fp ActiveActTimeRatioModify, ActiveMotionTimeRatioModify;
  Fp BuffTimeRatio;
  Fp MoveSpeedAdd, MoveSpeedRatio = 1;
  Fp MPGainRAdd;
  Fp AntiArmorAdd, AntiArmorLowerBound;
  Fp ArmorAdd, ArmorLowerBound;
  int32_t ArmorLowerBoundPriority = 0;
  Fp HurtFreezeRAdd;
  Fp2 HitFlySpeedRatioAdd, HitDistAdaptRatioMul{1, 1};
  Fp2 HPClamp;  // from x to y, when y is above 0
  Fp ShieldMax, ShieldAddRatio = 1;
  int32_t Invincipal = 0;
  bool Stun = false, LockInputAttack = false, LockInputMove = false;
  List<InputCmd> LockInputCmd;
  ActorHideBodyType HideBody = ActorHideBodyType::DontHide;
  bool PvpHide = false;
  std::string HitEffectOverride;  // never reset
  Fp BehitDamageClampMax;         // 0: none
  Fp2 ActiveDeltaMoveRatio{1, 1};
  bool NoGravity = false, HasGravityOverride = false;
  Fp GravityROverride;
  Fp HealableHpFromDamageRate, HealableHpDecHPRPerSec;
  Fp HealableHpHealRateByTotalDamage, HealableHpHealRateByAttackerHpMax;
  Fp BulletDamageScaleRChange;
  Fp2 WindResistR{1, 1};
  List<PlayerBuffResistance> BuffResistance;  // by tag; their manager makes them
  std::array<TriState, ResistanceCount> AttrResistance{};
  ByElement ElementDamageAppendedAttacker, ElementDamageAppendedVictim, ElementBeHitMissProb, ElementHitMissProb;
  std::array<bool, ElementCount> ElementWeakness{};
  ByMpSlot MPMaxAdd, MPRecoverRate = ForAllSlots(1), MPRecoverRateAdd, MpDecRate = ForAllSlots(1);
  std::array<PlayerBuffAttrForSkc, SkillGroupCount> SkAttr;  // by skill group
  std::string HeadText;
  List<zarn::ActorTagHitDamageRatio> ActorTagHitDamageRatioList, ActorTagBeHitDamageRatioList;
  BattleHitPassiveTypeFilter StopAIBehitProc = BattleHitPassiveTypeFilter::None;
  bool FakeGround = false;
  Ref<ActionBlockMove> BlockMove;

  PlayerBuffAttr() { BasicAttr.SetToZero(); }
  void SetZero();
  // What is added to damage for the tags of the other side; at least -1.
  Fp GetActorTagHitDamageRAdd(Ptr<ActorBase> target) const;
  Fp GetActorTagBehitDamageRAdd(Ptr<ActorBase> attacker) const;

 private:
  static constexpr ByMpSlot ForAllSlots(Fp value) {
    ByMpSlot slots;
    slots.fill(value);
    return slots;
  }
};

}  // namespace zarn
