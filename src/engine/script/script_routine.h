#pragma once

#include "engine/core/marks.h"
#include "engine/core/routine.h"
#include "engine/scene/component.h"
#include "engine/script/script_object.h"

namespace zarn {

// Routines whose steps a script writes, as a generator:
//
//   component.StartCoroutine((function* () {
//     yield;                     the next frame
//     yield 0.5;                 seconds of game time
//     yield hero.Rest();         a promise; or a routine that was started
//   })());
class ScriptRoutine {
 public:
  EXTENSION static Ref<RunningRoutine> StartCoroutine(Component& component, Ref<ScriptObject> steps);
  // Runs a generator up to its next yield. The result is a list with what it yields, or none at its end.
  HIDDEN static Any NextStep(const ScriptObject& steps);
};

}  // namespace zarn
