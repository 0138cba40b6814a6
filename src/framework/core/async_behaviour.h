#pragma once

#include <functional>

#include "engine/core/wait.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa::Core {

// A wait that somebody can look at and that several can wait for.
class AsyncBehaviourOperation : public Object {
 public:
  PROPERTY bool IsDone() const { return source.IsCompleted(); }
  void SetDone() const { source.TrySetResult(); }
  HIDDEN Task<> GetTask() const { return source.GetTask(); }
  HIDDEN auto operator co_await() const { return source.GetTask().operator co_await(); }

 private:
  TaskSource<> source;
};

// Waits that tasks and scripts use. They run on one hidden component: when its routines are stopped, what
// waits for them never goes on.
class AsyncBehaviour : public SingletonComponent<AsyncBehaviour> {
 public:
  using Operation = Ref<AsyncBehaviourOperation>;

  static Operation NextUpdate();
  static Operation EndOfFrame();
  static Operation ForSeconds(float seconds);  // scaled
  static Operation ForFrames(int32_t frames);
  static Operation Until(Delegate<bool()> predicate);  // asked at once, then once a frame

 private:
  static Operation Run(Routine (*wait)(Operation operation, float seconds, Delegate<bool()> predicate), float seconds = 0,
                       Delegate<bool()> predicate = nullptr);
};

}  // namespace zarn::Moxa::Core
