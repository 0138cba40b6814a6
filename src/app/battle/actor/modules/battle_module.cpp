/*
 * Keeps an actor's list of modules and passes updates, the loss of its hit points and the end of a
 * stage on to them in list order. RefModule links a module to its manager, and through that link
 * the module finds its actor. The passes share one loop that bears changes to the list while it
 * runs.
 */
#include "app/battle/actor/modules/battle_module.h"

#include "app/battle/action/trace_actor.h"

namespace zarn {
namespace {

// A module may take itself or others out while it works. Who then stands in its place is next.
template <class F> void ForEach(const List<Ref<ActorBattleModuleBase>>& modules, F&& call) {
  for (size_t i = 0; i < modules.size();) {
    // The copy keeps the module alive through its own call, even when that call drops the list's
    // reference to it.
    const Ref<ActorBattleModuleBase> module = modules[i];
    call(*module);
    // With A, B and C in the list, A taking itself out moves B to place 0, so i stays 0 and B
    // comes next. A module added at the end is still reached in the same pass.
    if (i < modules.size() && modules[i] == module) ++i;
  }
}

}  // namespace

// Null until RefModule has set the owner; UnrefModule leaves the owner set.
Ptr<ActorBase> ActorBattleModuleBase::Actor() const { return Owner ? Owner->Owner : nullptr; }

ActorBattleModuleManager::ActorBattleModuleManager(Ptr<ActorBase> owner) : Owner(owner) { FSP_TRACK(1360, owner); }

void ActorBattleModuleManager::RefModule(Ref<ActorBattleModuleBase> module) {
  FSP_TRACK(1361);
  module->Owner = this;
  Modules.push_back(module);
}

void ActorBattleModuleManager::UnrefModule(Ref<ActorBattleModuleBase> module) {
  FSP_TRACK(1362);
  Modules.Remove(module);
}

void ActorBattleModuleManager::Update(DeltaTimeAndScale time) {
  FSP_TRACK(1363, time.m_DeltaTime);
  ForEach(Modules, [&](ActorBattleModuleBase& module) { module.Update(time.m_DeltaTime); });
}

void ActorBattleModuleManager::OnHPZero() {
  FSP_TRACK(1364);
  ForEach(Modules, [](ActorBattleModuleBase& module) { module.OnHPZero(); });
}

void ActorBattleModuleManager::NotifyFinishStage() {
  FSP_TRACK(1365);
  ForEach(Modules, [](ActorBattleModuleBase& module) { module.NotifyFinishStage(); });
}

Ref<ActorBattleModuleBase> ActorBattleModuleManager::FindModuleByName(const std::string& className) const {
  FSP_TRACK(1366);
  for (const Ref<ActorBattleModuleBase>& module : Modules) {
    if (module->ClassName() == className) return module;
  }
  return {};
}

void ActorBattleModuleManager::Clear() {
  FSP_TRACK(1367);
  // Release runs while the list is still filled, so a module can look up the others meanwhile.
  ForEach(Modules, [](ActorBattleModuleBase& module) { module.Release(); });
  Modules.clear();
}

}  // namespace zarn
