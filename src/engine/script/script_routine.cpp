/*
 * Lets a script's generator drive a native coroutine: Run fetches a step through NextStep,
 * suspends for what the step yields, and asks again until no step comes.
 */
#include "engine/script/script_routine.h"

#include "engine/core/type.h"
#include "engine/core/wait.h"
#include "engine/script/script_context.h"

namespace zarn {
namespace {

Routine Run(Ref<ScriptObject> steps) {
  for (Any step = ScriptRoutine::NextStep(*steps); !step.IsNone(); step = ScriptRoutine::NextStep(*steps)) {
    // The list around the yielded value tells a bare `yield`, which is a list holding none, from
    // the end of the generator, which is no list at all.
    const Any wait = step.ToList().at(0);
    if (wait.IsNone()) {
      co_await WaitNextFrame();
    } else if (wait.IsNumber()) {
      co_await WaitSeconds(wait.ToDouble());
    } else if (wait.IsLike(Any::Kind::Task)) {
      const Task<Any> task = wait.ToTask();
      co_await task;
    } else {
      const Ptr<RunningRoutine> other = wait.ToObject<RunningRoutine>();
      co_await WaitUntil([other] { return !other; });
    }
  }
}

}  // namespace

Any ScriptRoutine::NextStep(const ScriptObject& steps) {
  // With the environment gone the routine simply ends, as if its generator had finished.
  if (!steps.Value().IsAlive()) return {};
  ScriptContext& context = steps.Value().Context();
  const ScriptContext::Entry entry(context);
  const JSValueRef generator = steps.Value().Get();
  const JSValueRef step = context.Call(context.Helper("nextStep"), {&generator, 1});
  return JSValueIsObject(context.Js(), step) ? context.ElementsOf(const_cast<JSObjectRef>(step)) : Any();
}

Ref<RunningRoutine> ScriptRoutine::StartCoroutine(Component& component, Ref<ScriptObject> steps) {
  if (!steps) throw ArgumentError("a routine needs its steps");
  return component.StartCoroutine(Run(steps));
}

}  // namespace zarn
