#pragma once

#include <coroutine>
#include <exception>
#include <utility>
#include <vector>

#include "engine/core/marks.h"
#include "engine/core/object.h"
#include "engine/core/pointers.h"

namespace zarn {

class RunningRoutine;

// Steps that belong to an owner and end with it. Written like a task; waits for the things of wait.h, for
// tasks, and for other routines.
//
//   Routine Blink(Ptr<Lamp> lamp) {
//     for (;;) { lamp->Toggle(); co_await WaitSeconds(1); }
//   }
//   routines.Start(Blink(lamp));
class [[nodiscard]] HIDDEN Routine {
 public:
  struct promise_type {
    RunningRoutine* runner = nullptr;
    std::coroutine_handle<> outer;  // the routine that waits for this one
    std::exception_ptr error;

    struct End {
      bool await_ready() const noexcept { return false; }
      std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> ended) const noexcept {
        return ended.promise().outer ? ended.promise().outer : std::noop_coroutine();
      }
      void await_resume() const noexcept {}
    };

    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    End final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception() { error = std::current_exception(); }
  };

  Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
  Routine& operator=(Routine other) noexcept {
    std::swap(frame, other.frame);
    return *this;
  }
  ~Routine() {
    if (frame) frame.destroy();
  }

  // Waiting for a routine runs it as a part of the one that waits.
  bool await_ready() const { return false; }
  std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> outer) const {
    frame.promise().outer = outer;
    frame.promise().runner = outer.promise().runner;
    return frame;
  }
  void await_resume() const {
    if (frame.promise().error) std::rethrow_exception(frame.promise().error);
  }

 private:
  friend class RunningRoutine;
  explicit Routine(std::coroutine_handle<promise_type> frame) : frame(frame) {}

  std::coroutine_handle<promise_type> frame;
};

// A routine that was started. Its life ends with its last step, or when it is stopped.
class RunningRoutine : public Object {
 public:
  HIDDEN explicit RunningRoutine(Routine steps) : steps(std::move(steps)) {}

  void Begin();
  // Ends it where it waits: its frame is destroyed, so its guards unlock. From inside its own step it
  // goes on to its next wait first.
  void Stop();
  HIDDEN void RunStep(std::coroutine_handle<> step);

 private:
  void Finish();

  Routine steps;
  bool isOnStack = false;
  bool isStopped = false;
};

// The running routines of one owner.
class HIDDEN Routines {
 public:
  ~Routines() { StopAll(); }

  // The first step runs inside this call. An error is logged and ends only this routine.
  Ref<RunningRoutine> Start(Routine steps);
  void Stop(const Ref<RunningRoutine>& routine);
  void StopAll();
  bool IsEmpty() const;

 private:
  std::vector<Ref<RunningRoutine>> running;
};

}  // namespace zarn
