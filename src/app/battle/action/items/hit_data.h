/*
 * Holds the data of a hit as a tree: ActionHitData has the time, the box and the victim's data,
 * which in turn holds buffs and a distance to be brought to. Most of these parts are Refs that
 * start empty, so MakeMissingParts has to fill them in before the times or the victim are read.
 * Types whose Ref parts need copies of their own define Clone in the source file, as CopyItem
 * alone would leave those parts shared.
 */
#pragma once

#include "app/battle/action/items/timing.h"
#include "engine/core/list.h"
#include "engine/scene/vectors.h"

namespace zarn {

// A box by its corners.
class LogicBoxProto : public Object {
 public:
  Fp2 Min, Max;

  Ref<LogicBoxProto> Clone() const { return CopyItem(*this); }
};

struct ActorShakeBodyData {
  Vector2 Delta;
  float Duration = 0;
};

class CameraShakeData : public ActionItemAtTimeFloat {
 public:
  Vector2 ShakeStr;
  float Duration = 0;

  Ref<CameraShakeData> Clone() const { return CopyItem(*this); }
};

// Brings a victim to a distance that is drawn between two bounds.
class VictimDistanceAdapt : public Object {
 public:
  bool Enable = false;
  // The two bounds of the draw; as both are 1 by default, it can only give 1.
  Fp2 RandomDistanceRef{1, 1};
  Fp2 PushRatioLeftAndRight{Fp::Point1, Fp::Point1};  // of the way, when it is too near, and too far
  bool EnableY = false;
  Fp2 RandomDistanceRefY{1, 1};
  Fp2 PushRatioY{Fp::Point1, Fp::Point1};
  Fp Duration = Fp::Point2;

  Ref<VictimDistanceAdapt> Clone() const { return CopyItem(*this); }
};

class BuffAddConfigForVictim : public Object {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  std::string Idx;
  Fp Duration = 1, Strength = 1;
  int32_t Stack = 1;
  std::string ParamSet;
  ActionHitAddBuffStage AddOnStage = ActionHitAddBuffStage::Default;

  Ref<BuffAddConfigForVictim> Clone() const;
};

// What a hit does to whom it hits.
class VictimData : public Object {
 public:
  std::string Action;
  List<std::string> RandomActions;  // one of them instead
  Fp DamageMultiply = 1;
  Fp2 Speed, SpeedRand;
  bool ClearOldSpeed = false;
  ActorHitPushSpeedType PushDirType = ActorHitPushSpeedType::AttackFace;
  ActionHitVictimTurnType TurnType = ActionHitVictimTurnType::DontTurn;
  bool IgnoreBackBehitTurnCtrl = false;
  List<Ref<BuffAddConfigForVictim>> BuffList;
  ActorDieEffectAndPrior DieEffect;
  // There even if data never names it, but with Enable false.
  Ref<VictimDistanceAdapt> DistAdapt = MakeRef<VictimDistanceAdapt>();
  ActorShakeBodyData ShakeBody;
  bool NoCombo = false, SkipAddBehitTimes = false;

  Ref<VictimData> Clone() const;
};

class ActionHitData : public ActionTimeRangeTrigerer {
 public:
  // The time accessors below read and write through this without a check. Two hits with the same
  // one would move together.
  Ref<TimeRepeatOrRange> TickRange;
  Ref<LogicBoxProto> HitBox;
  ActionHitboxAttackDir HitBoxDir = ActionHitboxAttackDir::Front;
  FreezeData_N HitFreezeN;
  Ref<CameraShakeData> CamShake;
  ArmorType ArmorBreak = ArmorType::None;
  int32_t InvincipalBreak = 0;
  Ref<VictimData> Victim;
  List<std::string> ExcludeTags;
  std::string Id;
  // How often hits that count as the same one land
  PreventHitBoxHitByIdType PreventHitBySameBoxType = PreventHitBoxHitByIdType::IdCasterCasterAction;
  Fp PreventHitBySameBoxIdDuration;
  ActionLogicParamInt PreventHitBySameBoxIdMaxTimesEx = 1;
  int32_t PreventHitBySameBoxIdMaxTimes = 1;  // only traced
  // Held by value, yet each call has its ConditionGroup behind a Ref, so Clone goes through them
  // one by one.
  List<ActorHitDataScriptCall> AttackerCalls;
  ActionProcessEventByHit ActionEventProcess = ActionProcessEventByHit::ByDamage;
  ActionProcessEventByHit BuffEventProcess = ActionProcessEventByHit::ByDamage;
  bool SkipActionHitAudio = false;
  // Given out by RebuildCacheConfigAtLoading; a copy goes back to 0.
  UNSAVED uint32_t UniqueIdGen = 0;
  // One counter for the hits of all actions, so ids differ between actions too, until the 32 bits
  // wrap.
  static inline uint32_t s_UniqueIdAutoIncrement = 0;

  Fp TimeStart() const override { return TickRange->Start; }
  void SetTimeStart(Fp time) override { TickRange->Start = time; }
  Fp TimeEnd() const override { return TickRange->End; }
  void SetTimeEnd(Fp time) override { TickRange->End = time; }
  PROPERTY bool HasPassiveAction() const;
  Ref<ActionHitData> Clone() const;
};

}  // namespace zarn
