#include "app/battle/actor/modules/battle_module.h"

#include "app/battle/not_built.h"

namespace zarn {

Ptr<ActorBase> ActorBattleModuleBase::Actor() const {
  NOT_BUILT("ActorBattleModuleBase.Actor");
  return {};
}

void ActorBattleModuleManager::RefModule(Ref<ActorBattleModuleBase>) {
  ThrowNotBuilt("ActorBattleModuleManager.RefModule");
}
void ActorBattleModuleManager::UnrefModule(Ref<ActorBattleModuleBase>) {
  ThrowNotBuilt("ActorBattleModuleManager.UnrefModule");
}
void ActorBattleModuleManager::Update(DeltaTimeAndScale) { NOT_BUILT("ActorBattleModuleManager.Update"); }
void ActorBattleModuleManager::OnHPZero() { NOT_BUILT("ActorBattleModuleManager.OnHPZero"); }
void ActorBattleModuleManager::NotifyFinishStage() { NOT_BUILT("ActorBattleModuleManager.NotifyFinishStage"); }
Ref<ActorBattleModuleBase> ActorBattleModuleManager::FindModuleByName(const std::string&) const {
  NOT_BUILT("ActorBattleModuleManager.FindModuleByName");
  return {};
}
void ActorBattleModuleManager::Clear() { NOT_BUILT("ActorBattleModuleManager.Clear"); }

}  // namespace zarn
