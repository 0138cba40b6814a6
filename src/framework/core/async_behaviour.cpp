/*
 * Starts a routine for each wait and returns at once with an operation, which the routine marks as
 * done when the wait is over.
 */
#include "framework/core/async_behaviour.h"

#include "engine/core/wait.h"

namespace zarn::Moxa::Core {

// IsDone comes first, so that whoever wakes through the task or the event already sees it.
void AsyncBehaviourOperation::SetDone() {
  IsDone = true;
  source.TrySetResult();
  OnComplete.Raise();
}

Task<> AsyncBehaviourOperation::GetTask() const {
  // IsDone is public and can be set without SetDone; a task asked for afterwards must still end.
  if (IsDone) source.TrySetResult();
  return source.GetTask();
}

AsyncBehaviour::Operation AsyncBehaviour::WaitNextUpdate() {
  const Operation operation = MakeRef<AsyncBehaviourOperation>();
  // The operation is a parameter, not a capture: the lambda is gone after this statement, while
  // the routine keeps its parameters.
  StartCoroutine([](Operation operation) -> Routine {
    co_await WaitNextFrame();
    operation->SetDone();
  }(operation));
  return operation;
}

AsyncBehaviour::Operation AsyncBehaviour::WaitEndOfFrame() {
  const Operation operation = MakeRef<AsyncBehaviourOperation>();
  StartCoroutine([](Operation operation) -> Routine {
    co_await zarn::WaitEndOfFrame();
    operation->SetDone();
  }(operation));
  return operation;
}

AsyncBehaviour::Operation AsyncBehaviour::WaitForSeconds(float seconds) {
  const Operation operation = MakeRef<AsyncBehaviourOperation>();
  StartCoroutine([](Operation operation, float seconds) -> Routine {
    co_await WaitSeconds(seconds);
    operation->SetDone();
  }(operation, seconds));
  return operation;
}

AsyncBehaviour::Operation AsyncBehaviour::WaitUntil(Delegate<bool()> predicate) {
  const Operation operation = MakeRef<AsyncBehaviourOperation>();
  // Without a predicate it is done at once. ForFrames(2) is answered no, no, yes, and so waits two
  // frames.
  StartCoroutine([](Operation operation, Delegate<bool()> predicate) -> Routine {
    while (predicate && !predicate()) co_await WaitNextFrame();
    operation->SetDone();
  }(operation, std::move(predicate)));
  return operation;
}

}  // namespace zarn::Moxa::Core
