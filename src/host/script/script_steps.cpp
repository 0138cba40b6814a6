/*
 * Runs a script's steps as a native coroutine, through an adapter that fetches one step per
 * MoveNext.
 */
#include "host/script/script_steps.h"

#include "engine/script/script_routine.h"

namespace zarn::Js {

namespace {

class Generator final : public Moxa::Modules::Coroutine::StepSequence {
 public:
  explicit Generator(Ref<ScriptObject> steps) : steps(std::move(steps)) {}

  bool MoveNext() override {
    const Any step = ScriptRoutine::NextStep(*steps);
    // None means the end; otherwise the step is the first item of a list, which tells an empty
    // step from the end.
    current = step.IsNone() ? Any() : step.ToList().at(0);
    return !step.IsNone();
  }
  Any Current() const override { return current; }

 private:
  const Ref<ScriptObject> steps;
  Any current;
};

}  // namespace

Ref<Moxa::Modules::Coroutine::Coroutine> ScriptSteps::StartCoroutine(Manager& manager, Ref<ScriptObject> steps) {
  // Checked at the start, because MoveNext dereferences the steps without a test.
  if (!steps) throw ArgumentError("a routine needs its steps");
  return manager.StartCoroutine(MakeRef<Generator>(steps));
}

}  // namespace zarn::Js
