#include "engine/core/task.h"

#include "engine/core/log.h"

namespace zarn {

TaskState::~TaskState() {
  if (status == TaskStatus::Failed && !isErrorSeen) {
    Log(LogLevel::Error, "Task", "A task failed and nobody looked: " + Describe(error));
  }
}

std::exception_ptr TaskState::Error() const {
  isErrorSeen = true;
  return status == TaskStatus::Failed ? error : nullptr;
}

void TaskState::ThrowUnlessDone() const {
  if (status == TaskStatus::Done) return;
  isErrorSeen = true;
  std::rethrow_exception(error);
}

void TaskState::OnEnd(std::function<void()> continuation) {
  if (status == TaskStatus::Running) continuations.push_back(std::move(continuation));
  else continuation();
}

void TaskState::EndWithError(std::exception_ptr newError) {
  error = std::move(newError);
  TaskStatus end = TaskStatus::Failed;
  try {
    std::rethrow_exception(error);
  } catch (const CancelledError&) {
    end = TaskStatus::Cancelled;
  } catch (...) {
  }
  End(end);
}

void TaskState::End(TaskStatus end) {
  status = end;
  while (!awaiters.empty()) {  // one that goes on may end another
    Suspension* next = awaiters.front();
    awaiters.erase(awaiters.begin());
    next->Resume();
  }
  for (const auto& continuation : std::exchange(continuations, {})) {
    try {
      continuation();
    } catch (...) {
      Log(LogLevel::Error, "Task", "What follows a task failed: " + DescribeCurrentError());
    }
  }
}

Task<> FinishedTask() {
  TaskSource<> source;
  source.SetResult();
  return source.GetTask();
}

Task<> WhenAll(std::vector<Task<>> tasks) {
  std::exception_ptr failure, cancellation;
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

Limiter::Place Limiter::MakePlace(std::shared_ptr<Shared> shared) {
  return Place(shared.get(), [shared](void*) {
    if (shared->waiting.empty()) {
      ++shared->free;
      return;
    }
    const TaskSource<Place> next = std::move(shared->waiting.front());
    shared->waiting.erase(shared->waiting.begin());
    next.SetResult(MakePlace(shared));
  });
}

Task<Limiter::Place> Limiter::Enter() {
  if (shared->free > 0) {
    --shared->free;
    return FinishedTask(MakePlace(shared));
  }
  shared->waiting.emplace_back();
  return shared->waiting.back().GetTask();
}

}  // namespace zarn
