#pragma once

#include <array>

#include "app/battle/action/items/hit_data.h"
#include "engine/core/list.h"
#include "math/physics/layer_helper.h"

namespace zarn {

// Buffs
class ActionAddBuff : public Object {
 public:
  Fp Time;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  BuffAddConfigFp Buff;

  PROPERTY Fp TimeTrigger() const { return Time; }
  Ref<ActionAddBuff> Clone() const;
};

class ActionRemoveBuff : public Object {
 public:
  Fp Time;  // not read
  Ref<ActionLogicTimeConfig> TimeConfig;
  std::string BuffName;

  PROPERTY Fp TimeTrigger() const { return TimeConfig->Start; }
  Ref<ActionRemoveBuff> Clone() const;
};

struct ActionAurora {
  ActorTargetFactionFilter FactionFilter = ActorTargetFactionFilter::allyAndSelf;
  BattleTargetScanRange ScanRange;
  int32_t InvincipalBreak = 0;
  CollisionFilter CollisionCheck = CollisionFilter::None;
  ActorTargetAreaCheck TargetAreaCheck = ActorTargetAreaCheck::Origin;
  BuffAddConfigFp Buff;

  ActionAurora Clone() const { return *this; }
};

// Gives a buff to everybody around.
class ActionAuroraWithTickRange : public Object {
 public:
  Ref<ActionLogicTimeConfig> TimeConfig;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  ActionAurora Aurora;

  PROPERTY Fp TimeStart() const { return TimeConfig->Start; }
  PROPERTY Fp TimeEnd() const { return TimeConfig->Interval > Fp::Zero ? TimeConfig->End : TimeConfig->Start; }
  Ref<ActionAuroraWithTickRange> Clone() const;
};

class ActionSkillMute : public Object {
 public:
  Fp Time;  // not read
  Ref<ActionLogicTimeConfig> TimeConfig;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  std::string MuteList;
  UNSAVED std::array<Fp, static_cast<size_t>(PlayerSkillGroup::Count)> MuteTime;  // by group; -1: not muted

  PROPERTY Fp TimeTrigger() const { return TimeConfig->Start; }
  Ref<ActionSkillMute> Clone() const;
};

class ActionCountDownData : public Object {
 public:
  Fp Time;
  std::string ID;
  Fp Duration;

  PROPERTY Fp TimeTrigger() const { return Time; }
  Ref<ActionCountDownData> Clone() const { return CopyItem(*this); }
};

// Boxes
class ActionBehitBox : public Object {
 public:
  zarn::TimeRange TimeRange;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  int32_t Index = 0;  // 0: the body
  std::string Tag;
  Ref<LogicBoxProto> Box;

  Ref<ActionBehitBox> Clone() const;
};

class ActionCollideBox : public Object {
 public:
  Fp Time, Duration;
  LayerHelper::ObjectLayer Layer = LayerHelper::ObjectLayer::Solid;
  Ref<LogicBoxProto> Box;
  std::string Tag;
  bool Bind = false;
  bool BoxPushLeft = true, BoxPushRight = true, BoxPushUp = true, BoxPushDown = false;  // only traced

  PROPERTY Fp TimeTrigger() const { return Time; }
  Ref<ActionCollideBox> Clone() const;
};

class ActionChangeSelfCollideBox : public Object {
 public:
  zarn::TimeRange TimeRange;
  Fp2 Size;

  Ref<ActionChangeSelfCollideBox> Clone() const { return CopyItem(*this); }
};

// What hits can do
class ActionInvinciple : public Object {
 public:
  zarn::TimeRange TimeRange;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  ActionLogicParamInt InvincipalLvlEx = 1;

  Ref<ActionInvinciple> Clone() const;
};

class ActionArmor : public Object {
 public:
  zarn::TimeRange TimeRange{0, 9999};
  ArmorType Armor = ArmorType::None;

  Ref<ActionArmor> Clone() const { return CopyItem(*this); }
};

// Pushes or pulls whoever stands in an area.
class ActionForceField : public Object {
 public:
  zarn::TimeRange TimeRange;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  Ref<LogicBoxProto> Area = MakeRef<LogicBoxProto>();
  ActorForceFieldForceType ForceType = ActorForceFieldForceType::addMove;
  ActorForceFieldDirType Dir = ActorForceFieldDirType::direction;
  ActorTargetFactionFilter FactionFilter = ActorTargetFactionFilter::allyAndSelf;
  int32_t PushInvincipalLvl = 0;
  Fp Strength, StrengthY;

  Ref<ActionForceField> Clone() const;
};

// Targets and tags
class ActionSetTarget : public Object {
 public:
  Fp Time;
  ActionSetTargetType TargetType = ActionSetTargetType::Dont;
  Ref<LogicBoxProto> Box;
  std::string TargetKey;
  ActorTargetSort Sort = ActorTargetSort::Default;
  CollisionFilter CollisionCheck = CollisionFilter::None;
  int32_t InvincipalBreak = 999;

  PROPERTY Fp TimeTrigger() const { return Time; }
  Ref<ActionSetTarget> Clone() const;
};

class ActionChangeActorTag : public Object {
 public:
  Fp Time;
  ActionChangeActorTagOption Op = ActionChangeActorTagOption::Set;
  std::string NewTag;

  PROPERTY Fp TimeTrigger() const { return Time; }
  Ref<ActionChangeActorTag> Clone() const { return CopyItem(*this); }
};

// Scripts
class ActionScriptCallWithTickRange : public Object {
 public:
  Ref<ActionLogicTimeConfig> TimeConfig;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  ActionScriptCall Call;

  PROPERTY Fp TimeStart() const { return TimeConfig->Start; }
  PROPERTY Fp TimeEnd() const { return TimeConfig->Interval > Fp::Zero ? TimeConfig->End : TimeConfig->Start; }
  Ref<ActionScriptCallWithTickRange> Clone() const;
};

// Hears of the hits that its actor takes.
class ActionBehitNotifyData : public Object {
 public:
  zarn::TimeRange TimeRange;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  PlayerHitResultCalcStage HitResCalcStage = PlayerHitResultCalcStage::None;
  ActionScriptCall ScriptCall;

  Ref<ActionBehitNotifyData> Clone() const;
};

// Lets the player enter an instruction.
class ActionInstructionMatch : public Object {
 public:
  zarn::TimeRange TimeRange;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  List<int32_t> InstructionIds;
  std::string FailedAction;

  Ref<ActionInstructionMatch> Clone() const { return CopyItem(*this); }
};

}  // namespace zarn
