#pragma once

#include <algorithm>
#include <coroutine>
#include <deque>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/suspension.h"

// Work that takes several frames.
//
//   Task<> Door::Open(Ref<Door> self) {         parameters by value, the object itself first
//     co_await WaitSeconds(0.5);                see wait.h
//     if (!self) co_return;                     it may have died meanwhile
//     self->SetOpen(true);
//   }
//
// A task starts at once, runs on the main thread only, and goes on when its owner dies. It ends done,
// failed or cancelled (a CancelledError left it). A failure that nobody looks at is logged.

namespace zarn {

template <class T = void> class Task;

enum class TaskStatus { Running, Done, Failed, Cancelled };

// What tasks of all kinds share.
class TaskState {
 public:
  virtual ~TaskState();

  TaskStatus Status() const { return status; }
  // Null unless it has failed. Looking at it counts as handling the failure.
  std::exception_ptr Error() const;
  void ThrowUnlessDone() const;  // the task's own error, or CancelledError
  void OnEnd(std::function<void()> continuation);

  void EndDone() { End(TaskStatus::Done); }
  void EndWithError(std::exception_ptr error);  // or cancelled, when it is a CancelledError

  // Told of each failure that nobody looked at.
  static void (*onUnseenError)(const std::exception_ptr& error);

  void AddAwaiter(Suspension& awaiter) { awaiters.push_back(&awaiter); }
  void RemoveAwaiter(Suspension& awaiter) { std::erase(awaiters, &awaiter); }

 private:
  void End(TaskStatus end);

  TaskStatus status = TaskStatus::Running;
  std::exception_ptr error;
  mutable bool isErrorSeen = false;
  std::vector<Suspension*> awaiters;
  std::vector<std::function<void()>> continuations;
};

namespace detail {

template <class T> struct ResultState : TaskState {
  std::optional<T> result;
};
template <> struct ResultState<void> : TaskState {};

template <class T> class TaskAwaiter {
 public:
  explicit TaskAwaiter(std::shared_ptr<ResultState<T>> state) : state(std::move(state)) {}
  ~TaskAwaiter() { state->RemoveAwaiter(suspension); }

  bool await_ready() const { return state->Status() != TaskStatus::Running; }
  template <class Promise> void await_suspend(std::coroutine_handle<Promise> waiting) {
    suspension.Hold(waiting);
    state->AddAwaiter(suspension);
  }
  T await_resume() const {
    state->ThrowUnlessDone();
    if constexpr (!std::is_void_v<T>) return *state->result;
  }

 private:
  std::shared_ptr<ResultState<T>> state;
  Suspension suspension;
};

template <class T> struct TaskPromiseBase {
  std::shared_ptr<ResultState<T>> state = std::make_shared<ResultState<T>>();
  std::exception_ptr error;

  // The frame goes first, so that its guards have unlocked when those who wait go on. Not inline: the
  // compiler might keep the local variables in that very frame.
  struct End {
    bool await_ready() const noexcept { return false; }
    template <class Promise> [[gnu::noinline]] void await_suspend(std::coroutine_handle<Promise> ended) const noexcept {
      const auto state = std::move(ended.promise().state);
      const auto error = std::move(ended.promise().error);
      ended.destroy();
      if (error) state->EndWithError(error);
      else state->EndDone();
    }
    void await_resume() const noexcept {}
  };

  Task<T> get_return_object() { return Task<T>(state); }
  std::suspend_never initial_suspend() const noexcept { return {}; }
  End final_suspend() const noexcept { return {}; }
  void unhandled_exception() { error = std::current_exception(); }
};

template <class T> struct TaskPromise : TaskPromiseBase<T> {
  template <class V> void return_value(V&& value) { this->state->result.emplace(std::forward<V>(value)); }
};
template <> struct TaskPromise<void> : TaskPromiseBase<void> {
  void return_void() const {}
};

}  // namespace detail

template <class T> class [[nodiscard]] Task {
 public:
  using promise_type = detail::TaskPromise<T>;

  Task() = default;  // no task at all
  explicit Task(std::shared_ptr<detail::ResultState<T>> state) : state(std::move(state)) {}

  explicit operator bool() const { return state != nullptr; }
  TaskStatus Status() const { return State().Status(); }
  bool IsCompleted() const { return Status() != TaskStatus::Running; }
  bool IsDone() const { return Status() == TaskStatus::Done; }
  bool IsFailed() const { return Status() == TaskStatus::Failed; }
  bool IsCancelled() const { return Status() == TaskStatus::Cancelled; }
  std::exception_ptr Error() const { return State().Error(); }

  // The result of a task that has ended; throws what the task ended with.
  T Result() const {
    if (!IsCompleted()) throw InvalidOperationError("The task is still running.");
    State().ThrowUnlessDone();
    if constexpr (!std::is_void_v<T>) return *state->result;
  }

  // Calls `continuation` when the task ends, however it ends; at once if it has.
  void Then(std::function<void(const Task&)> continuation) const {
    State().OnEnd([task = *this, continuation = std::move(continuation)] { continuation(task); });
  }
  // Says that nobody needs to wait for it. A failure is still logged.
  void Forget() const {}

  detail::TaskAwaiter<T> operator co_await() const {
    State();
    return detail::TaskAwaiter<T>(state);
  }

 private:
  detail::ResultState<T>& State() const {
    if (!state) ThrowNullReference();
    return *state;
  }

  std::shared_ptr<detail::ResultState<T>> state;
};

// A task that is ended by hand. Ending it twice is an InvalidOperationError, but for the Try forms.
template <class T = void> class TaskSource {
 public:
  Task<T> GetTask() const { return Task<T>(state); }
  bool IsCompleted() const { return state->Status() != TaskStatus::Running; }

  template <class... V> void SetResult(V&&... value) const {
    RequireRunning();
    const auto keep = state;  // whoever goes on may drop this source
    if constexpr (!std::is_void_v<T>) keep->result.emplace(std::forward<V>(value)...);
    keep->EndDone();
  }
  void SetError(std::exception_ptr error) const {
    RequireRunning();
    const auto keep = state;
    keep->EndWithError(std::move(error));
  }
  void SetCancelled() const { SetError(std::make_exception_ptr(CancelledError())); }
  template <class... V> bool TrySetResult(V&&... value) const {
    if (IsCompleted()) return false;
    SetResult(std::forward<V>(value)...);
    return true;
  }
  bool TrySetCancelled() const {
    if (IsCompleted()) return false;
    SetCancelled();
    return true;
  }

 private:
  void RequireRunning() const {
    if (IsCompleted()) throw InvalidOperationError("The task has already ended.");
  }

  std::shared_ptr<detail::ResultState<T>> state = std::make_shared<detail::ResultState<T>>();
};

template <class T> Task<std::decay_t<T>> FinishedTask(T&& value) {
  TaskSource<std::decay_t<T>> source;
  source.SetResult(std::forward<T>(value));
  return source.GetTask();
}
Task<> FinishedTask();

// Ends when all of them have: failed with the first error, else cancelled if one was, else done.
Task<> WhenAll(std::vector<Task<>> tasks);

// Lets so many in at a time, the others in the order in which they came.
class Limiter {
 public:
  explicit Limiter(int places) : shared(std::make_shared<Shared>(places)) {}

  // Gives its place back when it is destroyed.
  using Place = std::shared_ptr<void>;
  Task<Place> Enter();

 private:
  struct Shared {
    explicit Shared(int places) : free(places) {}
    int free;
    bool isLettingIn = false;
    std::deque<TaskSource<Place>> waiting;
  };
  static Place TakePlace(const std::shared_ptr<Shared>& shared);
  static void LetIn(const std::shared_ptr<Shared>& shared);

  std::shared_ptr<Shared> shared;
};

}  // namespace zarn
