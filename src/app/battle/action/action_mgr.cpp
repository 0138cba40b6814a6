#include "app/battle/action/action_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

ActionMgr::ActionMgr(Ptr<ActorBase> owner) : Owner(owner), ActionRunner(this) {}
ActionMgr::~ActionMgr() = default;
void ActionMgr::ResetOnInit() { NOT_BUILT("ActionMgr.ResetOnInit"); }
void ActionMgr::InitActionGroup(Ptr<ActionLogicGroup>) { ThrowNotBuilt("ActionMgr.InitActionGroup"); }
void ActionMgr::Release() { NOT_BUILT("ActionMgr.Release"); }
Ptr<ActionLogicGroup> ActionMgr::ActionGroup() const {
  NOT_BUILT("ActionMgr.ActionGroup");
  return {};
}
bool ActionMgr::ChangeAction(const std::string&) { ThrowNotBuilt("ActionMgr.ChangeAction"); }
bool ActionMgr::ChangeActionByParams(ActionChangeParams) { ThrowNotBuilt("ActionMgr.ChangeActionByParams"); }
bool ActionMgr::ChangeToSkillByActionName(const std::string&, int32_t, int32_t) {
  ThrowNotBuilt("ActionMgr.ChangeToSkillByActionName");
}
bool ActionMgr::CheckCanChangeToAction(const std::string&) const {
  NOT_BUILT("ActionMgr.CheckCanChangeToAction");
  return {};
}
bool ActionMgr::ForceExecuteActionPrewarm(const std::string&) {
  ThrowNotBuilt("ActionMgr.ForceExecuteActionPrewarm");
}
void ActionMgr::CopyStateFrom(Ptr<ActionMgr>) { ThrowNotBuilt("ActionMgr.CopyStateFrom"); }
void ActionMgr::Update(DeltaTimeAndScale) { NOT_BUILT("ActionMgr.Update"); }
void ActionMgr::EffectRotateUpdate() { ThrowNotBuilt("ActionMgr.EffectRotateUpdate"); }
bool ActionMgr::OnBattleDamageHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage) {
  NOT_BUILT("ActionMgr.OnBattleDamageHitCalcStage");
  return {};
}
void ActionMgr::NotifyActorCollision(RaycastHit2DWarp) { NOT_BUILT("ActionMgr.NotifyActorCollision"); }
void ActionMgr::ExternalStopAudioAndEffect(bool) { ThrowNotBuilt("ActionMgr.ExternalStopAudioAndEffect"); }
std::string ActionMgr::CurrentActionName() const {
  NOT_BUILT("ActionMgr.CurrentActionName");
  return {};
}
ActionType ActionMgr::CurrentActionType() const {
  NOT_BUILT("ActionMgr.CurrentActionType");
  return {};
}
Fp ActionMgr::CurrentActionDuration() const {
  NOT_BUILT("ActionMgr.CurrentActionDuration");
  return {};
}
std::string ActionMgr::CurrentDeadAction() const {
  NOT_BUILT("ActionMgr.CurrentDeadAction");
  return {};
}
Fp ActionMgr::GetActionDuration(const std::string&) const {
  NOT_BUILT("ActionMgr.GetActionDuration");
  return {};
}
Fp ActionMgr::GetActionSpontaneousDuration(const std::string&) const {
  NOT_BUILT("ActionMgr.GetActionSpontaneousDuration");
  return {};
}
Fp ActionMgr::GetCurveValue(const std::string&, Fp) const {
  NOT_BUILT("ActionMgr.GetCurveValue");
  return {};
}
Fp ActionMgr::GetCurveValue(const std::string&, Fp, Fp) const {
  NOT_BUILT("ActionMgr.GetCurveValue");
  return {};
}
Ptr<GameActionLogic> ActionMgr::GetRandomHitBackAction() {
  NOT_BUILT("ActionMgr.GetRandomHitBackAction");
  return {};
}
bool ActionMgr::SetActorDirByInputDir(Ptr<IInput>) { ThrowNotBuilt("ActionMgr.SetActorDirByInputDir"); }
bool ActionMgr::SetActorDirByInputDirReverse(Ptr<IInput>) { ThrowNotBuilt("ActionMgr.SetActorDirByInputDirReverse"); }
bool ActionMgr::DeltaMoveByInput(Fp2, Fp2, Fp) { ThrowNotBuilt("ActionMgr.DeltaMoveByInput"); }
void ActionMgr::SetTime(float) { ThrowNotBuilt("ActionMgr.SetTime"); }

}  // namespace zarn
