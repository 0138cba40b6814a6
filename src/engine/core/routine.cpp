/*
 * Runs coroutines step by step for an owner that can stop them. Start lists a routine and runs its
 * first step; later wake-ups come through Resume into RunStep, which finishes the routine once its
 * outermost frame is done or a stop was asked for.
 */
#include "engine/core/routine.h"

#include <algorithm>

#include "engine/core/cancellation.h"
#include "engine/core/log.h"
#include "engine/core/suspension.h"

namespace zarn {

void Suspension::Resume() {
  if (runner != nullptr) runner->RunStep(handle);
  else handle.resume();
}

void RunningRoutine::Begin() {
  steps.frame.promise().runner = this;
  RunStep(steps.frame);
}

void RunningRoutine::RunStep(std::coroutine_handle<> step) {
  // The step may drop the last other Ref to this object, so one is held until the end.
  const Ref<RunningRoutine> keep(this);
  isOnStack = true;
  step.resume();
  isOnStack = false;
  if (isStopped || steps.frame.done()) Finish();
}

void RunningRoutine::Stop() {
  if (isStopped) return;
  isStopped = true;
  // A frame must not be destroyed while it runs, so a stop from inside its step leaves Finish to
  // RunStep.
  if (!isOnStack && steps.frame) Finish();
}

void RunningRoutine::Finish() {
  // Leaves `steps` empty, so a later Stop finds no frame. The frame itself goes when this function
  // returns, after End.
  const Routine ended = std::move(steps);
  const std::exception_ptr error = ended.frame.done() ? ended.frame.promise().error : nullptr;
  if (error && !IsCancellation(error)) {
    Log(LogLevel::Error, "Routine", "A routine ended with an error: " + Describe(error));
  }
  End();
}

Ref<RunningRoutine> Routines::Start(Routine steps) {
  std::erase_if(running, [](const auto& routine) { return !routine; });
  const Ref<RunningRoutine> routine = MakeRef<RunningRoutine>(std::move(steps));
  running.push_back(routine);
  routine->Begin();
  return routine;
}

void Routines::Stop(const Ref<RunningRoutine>& routine) {
  const auto found = std::ranges::find(running, routine);
  // Ended Refs read as null and compare equal, so without the first test an ended routine would
  // match another ended entry.
  if (!routine || found == running.end()) return;
  running.erase(found);
  routine->Stop();
}

void Routines::StopAll() {
  for (const Ref<RunningRoutine>& routine : std::exchange(running, {})) routine->Stop();
}

bool Routines::IsEmpty() const {
  return std::ranges::none_of(running, [](const auto& routine) { return static_cast<bool>(routine); });
}

}  // namespace zarn
