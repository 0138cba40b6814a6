#pragma once

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/modules/battle_module.h"
#include "engine/core/type.h"

namespace zarn {

// The module of this kind that an actor has; none without one.
template <class T> Ref<T> FindModule(const Ptr<ActorBase>& actor) {
  for (const Ref<ActorBattleModuleBase>& module : actor->BattleModuleManager->Modules) {
    if (const Ptr<T> found = Cast<T>(module)) return Ref<T>(found);
  }
  return {};
}

// The same, attached now when it had none.
template <class T> Ref<T> GetModule(const Ptr<ActorBase>& actor) {
  if (const Ref<T> found = FindModule<T>(actor)) return found;
  const Ref<T> module = MakeRef<T>();
  actor->BattleModuleManager->RefModule(module);
  return module;
}

template <class T> void DropModule(const Ptr<ActorBase>& actor) {
  const Ref<T> module = FindModule<T>(actor);
  if (!module) return;
  actor->BattleModuleManager->UnrefModule(module);
  module->Release();
}

}  // namespace zarn
