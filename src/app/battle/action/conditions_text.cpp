/*
 * Builds the short texts, largely Chinese, that show authors what a condition tests. A ToString
 * usually joins a fixed label with the settings that matter for that kind, and some give the label
 * alone. The group's BriefDesc strings the texts of its conditions together and marks the inverted
 * ones, so a single ToString leaves inversion out. The functions read the fields and change
 * nothing.
 */
#include "app/battle/action/conditions.h"
#include "engine/core/format.h"

// How authors see conditions.
namespace zarn {

// Serves a condition that has no text of its own; CONDITION makes a derived class declare one.
std::string ActionLogicCondition::ToString() const { return "ActionLogicCondition"; }

// A Hit followed by an inverted OnGround check gives "条件列表: 命中,地面X". An empty list leaves just the
// heading.
std::string ActionLogicConditionGroup::BriefDesc() const {
  std::string text = "条件列表: ";
  bool isFirst = true;
  for (const Ref<ActionLogicCondition>& condition : Conditions) {
    if (!condition) continue;
    // std::exchange returns the old flag and clears it, so the first text gets no comma. It has to
    // come after the null test: for null, A, B the result is "A,B" without a leading comma.
    if (!std::exchange(isFirst, false)) text += ",";
    text += condition->ToString();
    // Plain conditions get no mark here, whereas TitleStr gives them a √.
    if (condition->Invert) text += "X";
  }
  return text;
}

std::string ActionLogicCondition_Input::ToString() const { return Format("指令{0}", InputKey); }

// The parts follow one another without a separator: CheckLR and CheckUp give "方向:左右上".
std::string ActionLogicCondition_InputDir::ToString() const {
  std::string text = "方向:";
  if (CheckLR) text += "左右";
  if (CheckDown) text += "下";
  if (CheckFront) text += "前";
  if (CheckBack) text += "后";
  if (CheckUp) text += "上";
  return text;
}

std::string ActionLogicCondition_Hit::ToString() const { return "命中"; }

std::string ActionLogicCondition_GroundCheck::ToString() const {
  switch (OffGroundCheck) {
    case ActionOffGroundCheckType::OffGround: return "悬空";
    case ActionOffGroundCheckType::OnGround:
    // Shares its text with OnGround, so the two can be told apart only by the field itself.
    case ActionOffGroundCheckType::OnGroundAndStop: return "地面";
    // The question mark makes a kind that has no text here stand out.
    default: return "地面判断?";
  }
}

std::string ActionLogicCondition_GrabCheck::ToString() const { return "抓取判断"; }

std::string ActionLogicCondition_Trigger::ToString() const { return Format("Trigger {0}", TriggerIdMin); }

std::string ActionLogicCondition_Buff::ToString() const { return "BuffId " + BuffId; }

std::string ActionLogicCondition_Script::ToString() const { return "脚本判断 " + Call.Function; }

// The placeholders count the arguments from zero, so a change of their order has to be made in the
// text as well.
std::string ActionLogicCondition_MP::ToString() const { return Format("MP判断[{0}],范围[{1},{2}]", Slot, Min, Max); }

std::string ActionLogicCondition_ActionCD::ToString() const {
  return Format("动作cd判断[{0}],范围[{1},{2}]", ActionName, Min, Max);
}

std::string ActionLogicCondition_BulletCount::ToString() const {
  return Format("子弹数量判断:{0},范围[{1},{2}]", BulletActionGroup, Min, Max);
}

// Each tag brings a space after it, so the defaults give "角色Tag:boss , 所有".
std::string ActionLogicCondition_ActorTag::ToString() const {
  std::string text = "角色Tag:";
  for (const std::string& tag : Tags) text += tag + " ";
  // Any value other than AnyTags reads as "所有", which means all.
  return text + ", " + (Match == TagMatch::AnyTags ? "任一" : "所有");
}

std::string ActionLogicCondition_Mode::ToString() const {
  std::string text;
  // Modes are named in this order, and a mode missing from this list does not appear in the text.
  // If Mode contains neither, the text is empty.
  for (const BattleMode mode : {BattleMode::PVE, BattleMode::PVP}) {
    if (!Has(Mode, mode)) continue;
    // An empty text is enough to recognise the first name, because no heading comes before it;
    // BriefDesc has a heading and therefore needs a flag.
    if (!text.empty()) text += ",";
    text += Format("{0}", mode);
  }
  return text;
}

std::string ActionLogicCondition_ActorTime::ToString() const {
  return Format("时间范围[{0}, {1}]", TimeRange.Min, TimeRange.Max);
}

// Reads as "environment not above" the level, so RefLevel is presented as an upper bound.
std::string ActionLogicCondition_LowPerformance::ToString() const { return Format("环境不高于: {0}", RefLevel); }

std::string ActionLogicCondition_SystemLimit::ToString() const { return Format("系统: Pc={0}, Mobile={1}", Pc, Mobile); }

std::string ActionLogicCondition_CasterIsAttackState::ToString() const { return Format("Caster状态 {0}", CheckSt); }

std::string ActionLogicCondition_FromAction::ToString() const { return "来源Action= " + FromAction; }

std::string ActionLogicCondition_CheckCollisionSpace::ToString() const { return "判断默认碰撞空间"; }

std::string ActionLogicCondition_CheckBattleRunning::ToString() const { return "判断战斗运行中"; }

// Shows the source as it was entered, so even an expression that cannot be parsed has a readable
// text.
std::string ActionLogicCondition_Expression::ToString() const { return "表达式 " + Expression.Source; }

std::string ActionLogicCondition_IsDynamicMap::ToString() const { return "是否动态地图"; }

std::string ActionLogicCondition_ActorAttr::ToString() const {
  return Format("角色属性:{0} 在 [{1}, {2}]", AttrType, Range.Min, Range.Max);
}

}  // namespace zarn
