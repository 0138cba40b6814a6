#include "app/battle/action/conditions.h"

#include "app/battle/not_built.h"

namespace zarn {

std::string ActionLogicCondition::ToString() const { return {}; }
void ActionLogicCondition::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {}
Ref<ActionLogicCondition> ActionLogicCondition::Clone() const { return MakeRef<ActionLogicCondition>(*this); }

void ActionLogicConditionGroup::ActorCheck(Ptr<ActionLogicRunner>, Ptr<ActorBase>,
                                           ActionLogicConditionCheckResult& result) {
  NOT_BUILT("ActionLogicConditionGroup.ActorCheck");
  result = {};
}
Ref<ActionLogicConditionGroup> ActionLogicConditionGroup::Clone() const {
  auto copy = MakeRef<ActionLogicConditionGroup>();
  copy->Combine = Combine;
  for (const Ref<ActionLogicCondition>& condition : Conditions) {
    if (condition) copy->Conditions.push_back(condition->Clone());
  }
  return copy;
}

std::string ActionLogicConditionGroup::BriefDesc() const {
  NOT_BUILT("ActionLogicConditionGroup.BriefDesc");
  return {};
}

std::string ActionLogicCondition_Input::ToString() const {
  NOT_BUILT("ActionLogicCondition_Input.ToString");
  return {};
}
void ActionLogicCondition_Input::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_Input.ActorCheck");
}

std::string ActionLogicCondition_InputDir::ToString() const {
  NOT_BUILT("ActionLogicCondition_InputDir.ToString");
  return {};
}
void ActionLogicCondition_InputDir::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_InputDir.ActorCheck");
}

std::string ActionLogicCondition_Hit::ToString() const {
  NOT_BUILT("ActionLogicCondition_Hit.ToString");
  return {};
}
void ActionLogicCondition_Hit::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_Hit.ActorCheck");
}

std::string ActionLogicCondition_GroundCheck::ToString() const {
  NOT_BUILT("ActionLogicCondition_GroundCheck.ToString");
  return {};
}
void ActionLogicCondition_GroundCheck::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_GroundCheck.ActorCheck");
}

std::string ActionLogicCondition_GrabCheck::ToString() const {
  NOT_BUILT("ActionLogicCondition_GrabCheck.ToString");
  return {};
}
void ActionLogicCondition_GrabCheck::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_GrabCheck.ActorCheck");
}

std::string ActionLogicCondition_Trigger::ToString() const {
  NOT_BUILT("ActionLogicCondition_Trigger.ToString");
  return {};
}
void ActionLogicCondition_Trigger::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_Trigger.ActorCheck");
}

std::string ActionLogicCondition_Buff::ToString() const {
  NOT_BUILT("ActionLogicCondition_Buff.ToString");
  return {};
}
void ActionLogicCondition_Buff::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_Buff.ActorCheck");
}

std::string ActionLogicCondition_Script::ToString() const {
  NOT_BUILT("ActionLogicCondition_Script.ToString");
  return {};
}
void ActionLogicCondition_Script::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_Script.ActorCheck");
}

std::string ActionLogicCondition_MP::ToString() const {
  NOT_BUILT("ActionLogicCondition_MP.ToString");
  return {};
}
void ActionLogicCondition_MP::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_MP.ActorCheck");
}

std::string ActionLogicCondition_ActionCD::ToString() const {
  NOT_BUILT("ActionLogicCondition_ActionCD.ToString");
  return {};
}
void ActionLogicCondition_ActionCD::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_ActionCD.ActorCheck");
}

std::string ActionLogicCondition_BulletCount::ToString() const {
  NOT_BUILT("ActionLogicCondition_BulletCount.ToString");
  return {};
}
void ActionLogicCondition_BulletCount::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_BulletCount.ActorCheck");
}

std::string ActionLogicCondition_ActorTag::ToString() const {
  NOT_BUILT("ActionLogicCondition_ActorTag.ToString");
  return {};
}
void ActionLogicCondition_ActorTag::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_ActorTag.ActorCheck");
}

std::string ActionLogicCondition_Mode::ToString() const {
  NOT_BUILT("ActionLogicCondition_Mode.ToString");
  return {};
}
void ActionLogicCondition_Mode::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_Mode.ActorCheck");
}

std::string ActionLogicCondition_ActorTime::ToString() const {
  NOT_BUILT("ActionLogicCondition_ActorTime.ToString");
  return {};
}
void ActionLogicCondition_ActorTime::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_ActorTime.ActorCheck");
}

std::string ActionLogicCondition_LowPerformance::ToString() const {
  NOT_BUILT("ActionLogicCondition_LowPerformance.ToString");
  return {};
}
void ActionLogicCondition_LowPerformance::ActorCheck(ActionLogicRunner&, ActorBase&,
                                                     ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_LowPerformance.ActorCheck");
}

std::string ActionLogicCondition_SystemLimit::ToString() const {
  NOT_BUILT("ActionLogicCondition_SystemLimit.ToString");
  return {};
}
void ActionLogicCondition_SystemLimit::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_SystemLimit.ActorCheck");
}

std::string ActionLogicCondition_CasterIsAttackState::ToString() const {
  NOT_BUILT("ActionLogicCondition_CasterIsAttackState.ToString");
  return {};
}
void ActionLogicCondition_CasterIsAttackState::ActorCheck(ActionLogicRunner&, ActorBase&,
                                                          ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_CasterIsAttackState.ActorCheck");
}

std::string ActionLogicCondition_FromAction::ToString() const {
  NOT_BUILT("ActionLogicCondition_FromAction.ToString");
  return {};
}
void ActionLogicCondition_FromAction::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_FromAction.ActorCheck");
}

std::string ActionLogicCondition_CheckCollisionSpace::ToString() const {
  NOT_BUILT("ActionLogicCondition_CheckCollisionSpace.ToString");
  return {};
}
void ActionLogicCondition_CheckCollisionSpace::ActorCheck(ActionLogicRunner&, ActorBase&,
                                                          ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_CheckCollisionSpace.ActorCheck");
}

std::string ActionLogicCondition_CheckBattleRunning::ToString() const {
  NOT_BUILT("ActionLogicCondition_CheckBattleRunning.ToString");
  return {};
}
void ActionLogicCondition_CheckBattleRunning::ActorCheck(ActionLogicRunner&, ActorBase&,
                                                         ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_CheckBattleRunning.ActorCheck");
}

std::string ActionLogicCondition_Expression::ToString() const {
  NOT_BUILT("ActionLogicCondition_Expression.ToString");
  return {};
}
void ActionLogicCondition_Expression::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_Expression.ActorCheck");
}

std::string ActionLogicCondition_IsDynamicMap::ToString() const {
  NOT_BUILT("ActionLogicCondition_IsDynamicMap.ToString");
  return {};
}
void ActionLogicCondition_IsDynamicMap::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_IsDynamicMap.ActorCheck");
}

std::string ActionLogicCondition_ActorAttr::ToString() const {
  NOT_BUILT("ActionLogicCondition_ActorAttr.ToString");
  return {};
}
void ActionLogicCondition_ActorAttr::ActorCheck(ActionLogicRunner&, ActorBase&, ActionLogicConditionCheckResult&) {
  NOT_BUILT("ActionLogicCondition_ActorAttr.ActorCheck");
}

}  // namespace zarn
