#pragma once

#include <coroutine>

namespace zarn {

class RunningRoutine;

// A coroutine that waits for something. Whoever it waits for keeps a pointer to this and calls `Resume`;
// an awaiter that holds one takes itself off that list in its destructor, since frames of stopped routines
// are destroyed while they wait.
class Suspension {
 public:
  Suspension() = default;
  Suspension(const Suspension&) = delete;
  Suspension& operator=(const Suspension&) = delete;

  template <class Promise> void Hold(std::coroutine_handle<Promise> waiting) {
    handle = waiting;
    if constexpr (requires { waiting.promise().runner; }) runner = waiting.promise().runner;
  }
  void Resume();

 private:
  std::coroutine_handle<> handle;
  RunningRoutine* runner = nullptr;  // null in tasks: those run to their end
};

}  // namespace zarn
