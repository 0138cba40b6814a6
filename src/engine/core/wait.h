#pragma once

#include <coroutine>
#include <functional>

#include "engine/core/cancellation.h"
#include "engine/core/suspension.h"
#include "engine/core/task.h"

// What tasks and routines wait for: co_await WaitSeconds(2).
namespace zarn {

class FrameWait {
 public:
  enum class For { NextFrame, EndOfFrame, Time, RealTime, Condition };

  FrameWait(For what, double seconds, std::function<bool()> condition, const CancellationToken& token);
  ~FrameWait();

  bool await_ready() const;
  template <class Promise> void await_suspend(std::coroutine_handle<Promise> waiting) {
    suspension.Hold(waiting);
    Enter();
  }
  void await_resume() const;  // CancelledError when the token was cancelled or the main loop has ended

 private:
  friend class WaitList;
  void Enter();

  const For what;
  const double seconds;
  const std::function<bool()> condition;
  const CancellationToken token;
  uint64_t callback = 0;

  Suspension suspension;
  double due = 0;
  uint64_t number = 0;  // orders waits that are due together; 0: waits for nothing
  bool isCancelled = false;
};

// Each takes a token whose cancellation ends the wait. What begins during a frame goes on in a later one,
// but for waits for its end. In the next frame, after Update:
inline FrameWait WaitNextFrame(const CancellationToken& token = {}) { return {FrameWait::For::NextFrame, 0, {}, token}; }
// After this frame's picture:
inline FrameWait WaitEndOfFrame(const CancellationToken& token = {}) { return {FrameWait::For::EndOfFrame, 0, {}, token}; }
// Game time, which can stand still:
inline FrameWait WaitSeconds(double seconds, const CancellationToken& token = {}) {
  return {FrameWait::For::Time, seconds, {}, token};
}
inline FrameWait WaitRealSeconds(double seconds, const CancellationToken& token = {}) {
  return {FrameWait::For::RealTime, seconds, {}, token};
}
// Asked at once and then once in each later frame: what is already so costs no frame.
inline FrameWait WaitUntil(std::function<bool()> condition, const CancellationToken& token = {}) {
  return {FrameWait::For::Condition, 0, std::move(condition), token};
}

// Real time, as a task of its own.
Task<> Delay(int milliseconds, CancellationToken token = {});

// The waits of the main loop.
class WaitList {
 public:
  static void BeginFrame();
  static void RunDue();         // once a frame, after Update
  static void RunEndOfFrame();
  static void CancelAll();      // what the cancelled ones wait for next stays
  static void ForgetAll();      // who waits never goes on
  static bool IsEmpty();

 private:
  friend class FrameWait;
  static void Remove(FrameWait& wait);
  static void Resume(FrameWait& wait);
};

}  // namespace zarn
