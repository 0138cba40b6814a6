#include "app/battle/action/action_logic_runner.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActionLogicRunner::ResetOnInit() { NOT_BUILT("ActionLogicRunner.ResetOnInit"); }
bool ActionLogicRunner::PrewarmByTime_BeforeActionChange(Ptr<GameActionLogic>, Fp) {
  ThrowNotBuilt("ActionLogicRunner.PrewarmByTime_BeforeActionChange");
}
void ActionLogicRunner::PrewarmByTime_AfterActionChange(Ptr<GameActionLogic>, Fp) {
  ThrowNotBuilt("ActionLogicRunner.PrewarmByTime_AfterActionChange");
}
bool ActionLogicRunner::ActionUpdate(Ptr<GameActionLogic>, Fp, Fp) {
  ThrowNotBuilt("ActionLogicRunner.ActionUpdate");
}
bool ActionLogicRunner::ActionTimeEnd(Ptr<GameActionLogic>) { ThrowNotBuilt("ActionLogicRunner.ActionTimeEnd"); }
void ActionLogicRunner::ActionInterrupted(Ptr<GameActionLogic>) {
  ThrowNotBuilt("ActionLogicRunner.ActionInterrupted");
}
bool ActionLogicRunner::ForceExecutePrewarmWithNoActionChange(Ptr<GameActionLogic>) {
  ThrowNotBuilt("ActionLogicRunner.ForceExecutePrewarmWithNoActionChange");
}
bool ActionLogicRunner::ProcActionSwitchByDamageCalcStage(Ptr<GameActionLogic>, PlayerHitResultCalcStage, Fp,
                                                          Ptr<ActorHitResult>) {
  ThrowNotBuilt("ActionLogicRunner.ProcActionSwitchByDamageCalcStage");
}
Ptr<zarn::ActorBase> ActionLogicRunner::ActorBase() const {
  NOT_BUILT("ActionLogicRunner.ActorBase");
  return {};
}

void ActionLogicRunnerStaticContext::SetCurrent(Ptr<ActorBase>) {
  ThrowNotBuilt("ActionLogicRunnerStaticContext.SetCurrent");
}

}  // namespace zarn
