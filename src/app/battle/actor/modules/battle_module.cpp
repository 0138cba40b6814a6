#include "app/battle/actor/modules/battle_module.h"

namespace zarn {
namespace {

// A module may take itself or others out while it works.
template <class F> void ForEach(const List<Ref<ActorBattleModuleBase>>& modules, F&& call) {
  const List<Ref<ActorBattleModuleBase>> present = modules;
  for (const Ref<ActorBattleModuleBase>& module : present) {
    if (modules.Contains(module)) call(*module);
  }
}

}  // namespace

Ptr<ActorBase> ActorBattleModuleBase::Actor() const { return Owner ? Owner->Owner : nullptr; }

void ActorBattleModuleManager::RefModule(Ref<ActorBattleModuleBase> module) {
  if (!module || Modules.Contains(module)) return;
  module->Owner = this;
  Modules.push_back(module);
}

void ActorBattleModuleManager::UnrefModule(Ref<ActorBattleModuleBase> module) {
  if (!Modules.Remove(module)) return;
  module->Release();
  module->Owner = nullptr;
}

void ActorBattleModuleManager::Update(DeltaTimeAndScale time) {
  if (Modules.empty()) return;
  ForEach(Modules, [&](ActorBattleModuleBase& module) { module.Update(time.DeltaTime()); });
}

void ActorBattleModuleManager::OnHPZero() {
  ForEach(Modules, [](ActorBattleModuleBase& module) { module.OnHPZero(); });
}

void ActorBattleModuleManager::NotifyFinishStage() {
  ForEach(Modules, [](ActorBattleModuleBase& module) { module.NotifyFinishStage(); });
}

Ref<ActorBattleModuleBase> ActorBattleModuleManager::FindModuleByName(const std::string& className) const {
  for (const Ref<ActorBattleModuleBase>& module : Modules) {
    if (module->ClassName() == className) return module;
  }
  return {};
}

void ActorBattleModuleManager::Clear() {
  while (!Modules.empty()) UnrefModule(Ref<ActorBattleModuleBase>(Modules.back()));
}

}  // namespace zarn
