/*
 * Describes what an action does to the state of its actor and of others, as configuration whose
 * times are answered by the base classes. Items with a single moment keep it in Time or
 * TimeConfig, those with a span in TimeRange. Repeated ones use TimeConfig, where End counts only
 * if Interval is above 0: with Start 1, End 3 and Interval -1 such an item ends at 1. TimeConfig
 * must be set before the time is asked for, as the accessors dereference it.
 */
#pragma once

#include <array>

#include "app/battle/action/items/hit_data.h"
#include "engine/core/list.h"
#include "math/physics/layer_helper.h"

namespace zarn {

// Buffs
class ActionAddBuff : public ActionItemAtTime {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  BuffAddConfigFp Buff;

  Ref<ActionAddBuff> Clone() const;
};

class ActionRemoveBuff : public ActionItemAtConfig {
 public:
  std::string BuffName;

  Ref<ActionRemoveBuff> Clone() const;
};

// Kept by value inside its item, so it can't be null and is copied along with it; Clone is a plain
// copy of the members.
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
class ActionAuroraWithTickRange : public ActionItemRepeated {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  ActionAurora Aurora;

  Ref<ActionAuroraWithTickRange> Clone() const;
};

class ActionSkillMute : public ActionItemAtConfig {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  std::string MuteList;
  // Indexed by the numeric value of a PlayerSkillGroup, so a group needs a value below Count to
  // have a place here.
  UNSAVED std::array<Fp, static_cast<size_t>(PlayerSkillGroup::Count)> MuteTime;  // by group; -1: not muted

  Ref<ActionSkillMute> Clone() const;
};

class ActionCountDownData : public ActionItemAtTime {
 public:
  std::string ID;
  Fp Duration;

  // With no further objects to copy, CopyItem is enough and Clone can stay in the header.
  Ref<ActionCountDownData> Clone() const { return CopyItem(*this); }
};

// Boxes
class ActionBehitBox : public ActionItemInRange {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  int32_t Index = 0;  // 0: the body
  std::string Tag;
  Ref<LogicBoxProto> Box;

  Ref<ActionBehitBox> Clone() const;
};

// Time says when the box is due, while Duration is counted down by the collider itself once
// ActorActionColliderMgr has built it.
class ActionCollideBox : public ActionItemAtTime {
 public:
  Fp Duration;
  LayerHelper::ObjectLayer Layer = LayerHelper::ObjectLayer::Solid;
  // AddBoxByConf dereferences it without a check, so it must be set by then. Its Min and Max are
  // relative to the actor.
  Ref<LogicBoxProto> Box;
  std::string Tag;
  bool Bind = false;
  bool BoxPushLeft = true, BoxPushRight = true, BoxPushUp = true, BoxPushDown = false;  // only traced

  Ref<ActionCollideBox> Clone() const;
};

class ActionChangeSelfCollideBox : public ActionItemInRange {
 public:
  Fp2 Size;

  Ref<ActionChangeSelfCollideBox> Clone() const { return CopyItem(*this); }
};

// What hits can do
class ActionInvinciple : public ActionItemInRange {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  ActionLogicParamInt InvincipalLvlEx = 1;

  Ref<ActionInvinciple> Clone() const;
};

class ActionArmor : public ActionItemInRange {
 public:
  ArmorType Armor = ArmorType::None;

  // The range is a member of the base class, so its default is changed here. Even the first frame
  // is inside: time 0 counts as 0.001, and 0 < 0.001 <= 9999.
  ActionArmor() { TimeRange = {0, 9999}; }
  Ref<ActionArmor> Clone() const { return CopyItem(*this); }
};

// Pushes or pulls whoever stands in an area.
class ActionForceField : public ActionItemInRange {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  // Made along with the item, so there is a box to read even if none is configured, unlike the Box
  // of ActionSetTarget, which starts empty.
  Ref<LogicBoxProto> Area = MakeRef<LogicBoxProto>();
  ActorForceFieldForceType ForceType = ActorForceFieldForceType::addMove;
  ActorForceFieldDirType Dir = ActorForceFieldDirType::direction;
  ActorTargetFactionFilter FactionFilter = ActorTargetFactionFilter::allyAndSelf;
  int32_t PushInvincipalLvl = 0;
  Fp Strength, StrengthY;

  Ref<ActionForceField> Clone() const;
};

// Targets and tags
class ActionSetTarget : public ActionItemAtTime {
 public:
  ActionSetTargetType TargetType = ActionSetTargetType::Dont;
  Ref<LogicBoxProto> Box;
  std::string TargetKey;
  ActorTargetSort Sort = ActorTargetSort::Default;
  CollisionFilter CollisionCheck = CollisionFilter::None;
  int32_t InvincipalBreak = 999;

  Ref<ActionSetTarget> Clone() const;
};

class ActionChangeActorTag : public ActionItemAtTime {
 public:
  ActionChangeActorTagOption Op = ActionChangeActorTagOption::Set;
  std::string NewTag;

  Ref<ActionChangeActorTag> Clone() const { return CopyItem(*this); }
};

// Scripts
class ActionScriptCallWithTickRange : public ActionItemRepeated {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  ActionScriptCall Call;

  Ref<ActionScriptCallWithTickRange> Clone() const;
};

// Hears of the hits that its actor takes.
class ActionBehitNotifyData : public ActionItemInRange {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  PlayerHitResultCalcStage HitResCalcStage = PlayerHitResultCalcStage::None;
  ActionScriptCall ScriptCall;

  Ref<ActionBehitNotifyData> Clone() const;
};

// Lets the player enter an instruction.
class ActionInstructionMatch : public ActionItemInRange {
 public:
  Ref<ActionLogicConditionGroup> ConditionGroup;
  List<int32_t> InstructionIds;
  std::string FailedAction;

  Ref<ActionInstructionMatch> Clone() const { return CopyItem(*this); }
};

}  // namespace zarn
