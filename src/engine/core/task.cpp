/*
 * Keeps the outcome of a task and wakes whoever waits for it. Each ending passes through End,
 * which sets the status, then resumes the waiting coroutines, then calls the continuations.
 * Limiter builds on this: its queue holds unfinished tasks, and a returned place ends the next
 * one.
 */
#include "engine/core/task.h"

#include <cassert>

#include "engine/core/cancellation.h"
#include "engine/core/log.h"
#include "engine/core/main_loop.h"

namespace zarn {

void (*TaskState::onUnseenError)(const std::exception_ptr&) = [](const std::exception_ptr& error) {
  Log(LogLevel::Error, "Task", "A task failed and nobody looked: " + Describe(error));
};

TaskState::~TaskState() {
  if (status == TaskStatus::Failed && !isErrorSeen) onUnseenError(error);
}

std::exception_ptr TaskState::Error() const {
  isErrorSeen = true;
  return status == TaskStatus::Failed ? error : nullptr;
}

void TaskState::ThrowUnlessDone() const {
  if (status == TaskStatus::Done) return;
  isErrorSeen = true;
  // The task must have ended: `error` is set for failed and cancelled tasks alike, but is null in
  // a running one.
  std::rethrow_exception(error);
}

static void Continue(const std::function<void()>& continuation) {
  try {
    continuation();
  } catch (...) {
    Log(LogLevel::Error, "Task", "What follows a task failed: " + DescribeCurrentError());
  }
}

void TaskState::OnEnd(std::function<void()> continuation) {
  if (status == TaskStatus::Running) continuations.push_back(std::move(continuation));
  else Continue(continuation);
}

void TaskState::EndWithError(std::exception_ptr newError) {
  error = std::move(newError);
  End(IsCancellation(error) ? TaskStatus::Cancelled : TaskStatus::Failed);
}

void TaskState::End(TaskStatus end) {
  assert(MainLoop::IsMainThread() && "other threads hand over with MainLoop::Post");
  status = end;
  // The list stays in the member because a resumed coroutine may destroy another waiting frame,
  // whose awaiter then takes itself off. A copy would keep a dangling pointer.
  while (!awaiters.empty()) {  // one that goes on may end another
    Suspension* next = awaiters.front();
    awaiters.erase(awaiters.begin());
    next->Resume();
  }
  for (const auto& continuation : std::exchange(continuations, {})) Continue(continuation);
}

Task<> FinishedTask() {
  TaskSource<> source;
  source.SetResult();
  return source.GetTask();
}

Task<> WhenAll(std::vector<Task<>> tasks) {
  std::exception_ptr failure, cancellation;
  // The tasks already run, so waiting for them in turn costs no extra time. Errors are kept until
  // the loop ends, so that no task is left running.
  for (const Task<>& task : tasks) {
    try {
      co_await task;
    } catch (const CancelledError&) {
      if (!cancellation) cancellation = std::current_exception();
    } catch (...) {
      if (!failure) failure = std::current_exception();
    }
  }
  if (failure) std::rethrow_exception(failure);
  if (cancellation) std::rethrow_exception(cancellation);
}

Limiter::Place Limiter::TakePlace(const std::shared_ptr<Shared>& shared) {
  --shared->free;
  // The pointer only makes the place non-null; its deleter frees nothing but counts the place back
  // in. The captured `shared` keeps the queue alive even if the Limiter goes first.
  return Place(shared.get(), [shared](void*) {
    ++shared->free;
    LetIn(shared);
  });
}

// One that is let in may leave at once. The outermost call goes on with the next, so that a long queue
// takes no deep stack.
void Limiter::LetIn(const std::shared_ptr<Shared>& shared) {
  if (std::exchange(shared->isLettingIn, true)) return;
  // With one place and three waiting, each that leaves at once raises `free` back to 1 in a nested
  // call, which returns at the flag, and this loop serves the next.
  while (shared->free > 0 && !shared->waiting.empty()) {
    const TaskSource<Place> next = std::move(shared->waiting.front());
    shared->waiting.pop_front();
    next.SetResult(TakePlace(shared));
  }
  shared->isLettingIn = false;
}

Task<Limiter::Place> Limiter::Enter() {
  // A place can be free while others still wait, in the middle of LetIn; a newcomer must not
  // overtake them.
  if (shared->free > 0 && shared->waiting.empty()) return FinishedTask(TakePlace(shared));
  return shared->waiting.emplace_back().GetTask();
}

}  // namespace zarn
