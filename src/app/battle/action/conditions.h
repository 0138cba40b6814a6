/*
 * Declares the tests that items of an action depend on, as authored data plus a check. A base
 * class gives the text, the check and the copy, a group keeps a list of conditions with a way to
 * combine them, and each derived class adds the settings of one kind of test. CONDITION declares
 * the same three overrides in every derived class, so a new kind needs its fields here and
 * definitions of ToString and ActorCheck in a source file. A check answers by writing into the
 * result it is handed, not through a return value.
 */
#pragma once

#include "app/battle/action/copy_item.h"
#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/gfx/color.h"
#include "host/commands/input_cmd.h"

namespace zarn {

// A test that an item of an action depends on.
class ActionLogicCondition : public Object {
 public:
  // The Input and InputDir checks write their plain answer without looking at this flag, so it has
  // to be applied by whoever calls them.
  bool Invert = false;

  virtual std::string ToString() const;
  // The answer goes to result.Passed. The Input check leaves result untouched for an actor whose
  // HP is zero, so the caller must give it a meaningful value beforehand.
  virtual void ActorCheck(ActionLogicRunner& runner, ActorBase& actor, ActionLogicConditionCheckResult& result);
  // Virtual so that a copy made through a base reference keeps the derived class and its fields.
  virtual Ref<ActionLogicCondition> Clone() const;

  // For authors
  PROPERTY std::string TitleStr() const { return ToString() + (Invert ? " X" : " √"); }
  // Red for an inverted condition and green for a plain one, in step with the X and √ of TitleStr.
  PROPERTY Color InvertColor() const { return Invert ? Color(1, 0.2f, 0.2f) : Color(0.2f, 1, 0.2f); }
  void OnButtonInvert() { Invert = !Invert; }
};

class ActionLogicConditionGroup : public Object {
 public:
  ActionLogicConditionCombine Combine = ActionLogicConditionCombine::AllTrue;
  // Entries can be null. BriefDesc skips them, and other code that walks the list has to do so
  // too.
  List<Ref<ActionLogicCondition>> Conditions;

  void ActorCheck(Ptr<ActionLogicRunner> runner, Ptr<ActorBase> actor, ActionLogicConditionCheckResult& result);
  Ref<ActionLogicConditionGroup> Clone() const;
  PROPERTY std::string BriefDesc() const;
};

// Leaves the class in a public section, so the fields written after it are public. Clone has to be
// defined per class because CopyItem takes its type from *this; inherited from the base it would
// copy the base part alone.
#define CONDITION(Name) \
 public: \
  std::string ToString() const override; \
  void ActorCheck(ActionLogicRunner& runner, ActorBase& actor, ActionLogicConditionCheckResult& result) override; \
  Ref<ActionLogicCondition> Clone() const override { return CopyItem(*this); }

class ActionLogicCondition_Input : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_Input)
  InputCmd InputKey = InputCmd::None;
  // Also decides which times count: Pressed, NotPressed and UnPressed use InputStickyTime,
  // LongPressing uses both times, Pressing and NotPressing use neither.
  ActionSwitchInputKeyMode InputKeyMode = ActionSwitchInputKeyMode::Pressed;
  // The greatest age of a press or release that still counts, but for LongPressing the shortest
  // hold.
  Fp InputStickyTime = Fp::Point1;
  // The longest hold that LongPressing accepts. 0.3 + 0.5 makes 0.8, so by default a hold from 0.1
  // to 0.8 passes.
  Fp InputStickyTimeEnd = Fp::Point3 + Fp::Point5;
};

// The flags are alternatives, so one matching direction is enough; with no flag set the check
// fails. CheckLR looks at the x axis itself, CheckFront and CheckBack at x relative to where the
// actor faces.
class ActionLogicCondition_InputDir : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_InputDir)
  bool CheckLR = false, CheckDown = false, CheckFront = false, CheckBack = false, CheckUp = false;
};

class ActionLogicCondition_Hit : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_Hit)
  Fp HitSuccTimeEllaps = Fp::Point5;
  ActionHitSwitchCheckType HitSuccCheckType = ActionHitSwitchCheckType::None;
};

class ActionLogicCondition_GroundCheck : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_GroundCheck)
  ActionOffGroundCheckType OffGroundCheck = ActionOffGroundCheckType::OnGround;
};

class ActionLogicCondition_GrabCheck : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_GrabCheck)
  ActionGrabCheckType GrabCheckType = ActionGrabCheckType::None;
};

// Picks triggers by a range of ids. The author text shows TriggerIdMin alone, so conditions that
// differ only in TriggerIdMax read the same.
class ActionLogicCondition_Trigger : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_Trigger)
  int32_t TriggerIdMin = 10011, TriggerIdMax = 10015;
  bool IncludeRootCaster = true;
  ActorTriggerCDCondition CDCheck = ActorTriggerCDCondition::DontCare;
};

// The author text shows just BuffId; the two ranges and IncludeRootCaster have to be looked up in
// the fields.
class ActionLogicCondition_Buff : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_Buff)
  std::string BuffId = "1000";
  ValueRange Str{0, 9999}, Stack{0, 9999};
  bool IncludeRootCaster = false;
};

class ActionLogicCondition_Script : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_Script)
  ActionScriptCall Call;
};

class ActionLogicCondition_MP : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_MP)
  int32_t Slot = 1;
  // The 100 belongs to Max only; Min starts with the default value of Fp.
  Fp Min, Max = 100;
};

class ActionLogicCondition_ActionCD : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_ActionCD)
  std::string ActionName = "atk";
  Fp Min, Max = 100;
};

class ActionLogicCondition_BulletCount : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_BulletCount)
  std::string BulletActionGroup = "xxbullet";
  List<std::string> ActionNames{"atk"};
  std::string BulletTag;
  int32_t Min = 0, Max = 100;
};

class ActionLogicCondition_ActorTag : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_ActorTag)
  TagMatch Match = TagMatch::AllTags;
  List<std::string> Tags{"boss"};
};

// ToString tests Mode for each battle mode it knows, so one value can stand for several modes at
// once.
class ActionLogicCondition_Mode : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_Mode)
  BattleMode Mode = BattleMode::PVE;
};

class ActionLogicCondition_ActorTime : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_ActorTime)
  ValueRange TimeRange{0, 9999};
};

class ActionLogicCondition_LowPerformance : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_LowPerformance)
  PerformanceOccasionLevel RefLevel = PerformanceOccasionLevel::PcOnline;
};

class ActionLogicCondition_SystemLimit : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_SystemLimit)
  bool Pc = true, Mobile = true;
};

class ActionLogicCondition_CasterIsAttackState : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_CasterIsAttackState)
  CheckCasterState CheckSt = CheckCasterState::Attack;
};

class ActionLogicCondition_FromAction : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_FromAction)
  std::string FromAction;
};

class ActionLogicCondition_CheckCollisionSpace : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_CheckCollisionSpace)
};

class ActionLogicCondition_CheckBattleRunning : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_CheckBattleRunning)
};

class ActionLogicCondition_Expression : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_Expression)
  ActionLogicExpression Expression;
  PROPERTY const std::string& Source() const { return Expression.Source; }
  // Replaces the whole expression instead of its Source alone, so that nothing else held for the
  // old text survives beside the new one.
  void SetSource(const std::string& source) { Expression = {.Source = source}; }
};

class ActionLogicCondition_IsDynamicMap : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_IsDynamicMap)
  bool CheckIs = true;  // not read
};

class ActionLogicCondition_ActorAttr : public ActionLogicCondition {
  CONDITION(ActionLogicCondition_ActorAttr)
  EAttrType AttrType = EAttrType::None;
  // Has no bounds of its own here, unlike the ranges of Buff and ActorTime, and so starts with the
  // defaults of ValueRange.
  ValueRange Range;
};

#undef CONDITION

}  // namespace zarn
