#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa::Core {

// A wait that somebody can look at and that several can wait for.
class AsyncBehaviourOperation : public Object {
 public:
  bool IsDone = false;
  Event<> OnComplete;

  void SetDone();
  HIDDEN Task<> GetTask() const;
  HIDDEN auto operator co_await() const { return GetTask().operator co_await(); }

 private:
  TaskSource<> source;
};

// Waits that tasks and scripts use. They run on one hidden component: when its routines are stopped, what
// waits for them never goes on.
class AsyncBehaviour : public SingletonComponent<AsyncBehaviour> {
 public:
  using Operation = Ref<AsyncBehaviourOperation>;

  Operation WaitNextUpdate();
  Operation WaitEndOfFrame();
  Operation WaitForSeconds(float seconds);          // scaled
  Operation WaitUntil(Delegate<bool()> predicate);  // asked at once, then once a frame

  static Operation NextUpdate() { return Instance()->WaitNextUpdate(); }
  static Operation EndOfFrame() { return Instance()->WaitEndOfFrame(); }
  static Operation ForSeconds(float seconds) { return Instance()->WaitForSeconds(seconds); }
  static Operation ForFrames(int32_t frames) {
    return Until([frames]() mutable { return --frames < 0; });
  }
  static Operation Until(Delegate<bool()> predicate) { return Instance()->WaitUntil(std::move(predicate)); }
};

}  // namespace zarn::Moxa::Core
