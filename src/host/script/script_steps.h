#pragma once

#include "engine/script/script_object.h"
#include "framework/coroutine/coroutine_manager.h"

namespace zarn::Js {

// Routines of a battle that a script writes, as a generator:
//
//   battle.CoMgr.StartCoroutine((function* () {
//     yield new WaitForSeconds(0.5);      on the battle's clock
//     yield;                              the next tick
//   })());
struct ScriptSteps {
  using Manager = Moxa::Modules::Coroutine::CoroutineManager;
  EXTENSION static Ref<Moxa::Modules::Coroutine::Coroutine> StartCoroutine(Manager& manager, Ref<ScriptObject> steps);
};

}  // namespace zarn::Js
