/*
 * Checks how tasks pass on results, errors and cancellation, and how TaskSource, WhenAll and
 * Limiter drive them. A task runs at once up to its first unfinished wait. Ending a source resumes
 * its waiters within that call, so several tests need no frame at all. The error of a forgotten
 * task goes to the log.
 */
#include <memory>
#include <string>

#include "engine/core/loop_fixture.h"
#include "engine/core/pointers.h"

namespace zarn {
namespace {

using Tasks = Loop;

TEST_F(Tasks, FailuresReachEveryAwaiterOrTheLog) {
  TaskSource<int> source;
  const auto twice = [](Task<int> task) -> Task<int> { co_return 2 * co_await task; };
  // Both wait for the same task, and both must get its error.
  const Task<int> a = twice(source.GetTask()), b = twice(source.GetTask());
  source.SetError(std::make_exception_ptr(Error("no luck")));
  EXPECT_TRUE(a.IsFailed());
  EXPECT_THROW(a.Result(), Error);
  EXPECT_NE(Describe(b.Error()).find("no luck"), std::string::npos);
  EXPECT_EQ(errors, "");
  []() -> Task<> {
    co_await WaitNextFrame();
    throw Error("unseen");
  }()
              .Forget();
  Frames(1);
  EXPECT_NE(errors.find("unseen"), std::string::npos);
}

TEST_F(Tasks, FramesAreGoneWhenWaitersGoOn) {
  std::string order;
  TaskSource<> gate;
  const auto inner = [](std::string* order, Task<> gate) -> Task<> {
    // Stands for a lock held by the task: it has to be released before whoever awaits the task
    // goes on.
    const Guard guard{[=] { *order += "unlocked "; }};
    co_await gate;
  };
  const auto outer = [](std::string* order, Task<> inner) -> Task<> {
    co_await inner;
    *order += "went-on";
  };
  outer(&order, inner(&order, gate.GetTask())).Forget();
  gate.SetResult();
  EXPECT_EQ(order, "unlocked went-on");
}

TEST_F(Tasks, GoOnWhenTheirOwnerDies) {
  struct Door : Object {
    bool isOpen = false;
    // Static with a Ref, so the coroutine frame keeps the storage; a member function would hold
    // only a bare this.
    static Task<std::string> Open(Ref<Door> self) {
      co_await WaitNextFrame();
      if (!self) co_return "gone";
      self->isOpen = true;
      co_return "open";
    }
    static Task<std::string> Load(Ref<Door> self) {
      const int size = co_await MainLoop::RunOnWorker([] { return 7; });
      co_return (self ? "kept " : "dropped ") + std::to_string(size);
    }
  };
  Own<Door> door = MakeOwn<Door>();
  const Task<std::string> kept = Door::Open(door);
  Frames(1);
  // Both start while the door lives and resume after its end, when self reads as null although its
  // storage is still there.
  const Task<std::string> dropped = Door::Open(door), loaded = Door::Load(door);
  door = nullptr;
  while (!loaded.IsCompleted()) Frames(1);
  EXPECT_EQ(kept.Result(), "open");
  EXPECT_EQ(dropped.Result(), "gone");
  EXPECT_EQ(loaded.Result(), "dropped 7");
}

TEST_F(Tasks, TellWhatFollowsHoweverTheyEnd) {
  const auto tell = [this](const Task<int>& task) {
    Note(task.IsDone() ? std::to_string(task.Result()) : task.IsFailed() ? Describe(task.Error()) : "cancelled");
  };
  const auto end = [&](auto how) {
    TaskSource<int> source;
    // Registered before the end, while the second Then below comes after it, so each outcome shows
    // up twice in the log.
    source.GetTask().Then(tell);
    how(source);
    source.GetTask().Then(tell);  // too late, so at once
  };
  end([](auto& source) { source.SetResult(5); });
  end([](auto& source) { source.SetError(std::make_exception_ptr(Error("no"))); });
  end([](auto& source) { source.SetCancelled(); });
  EXPECT_EQ(log, "5 5 Error: no Error: no cancelled cancelled");
  FinishedTask().Then([](const Task<>&) { throw Error("broken follower"); });
  EXPECT_NE(TakeErrors().find("broken follower"), std::string::npos);
}

TEST_F(Tasks, MayDropTheSourceThatEndsThem) {
  auto source = std::make_unique<TaskSource<>>();
  const auto wait = [](std::unique_ptr<TaskSource<>>* source) -> Task<> {
    co_await (*source)->GetTask();
    // Destroys the source while its SetResult is still on the stack, so SetResult must not touch
    // the source after resuming the waiters.
    source->reset();
  };
  wait(&source).Forget();
  source->SetResult();
  EXPECT_EQ(source, nullptr);
}

TEST_F(Tasks, ALimiterServesInOrder) {
  Limiter limiter(2);
  const auto work = [](Limiter* limiter, std::string* log, int id) -> Task<> {
    const Limiter::Place place = co_await limiter->Enter();
    *log += std::to_string(id);
    co_await WaitNextFrame();
  };
  for (int i = 0; i < 5; ++i) work(&limiter, &log, i).Forget();
  EXPECT_EQ(log, "01");
  // 0 and 1 end in this frame and free their places, so 2 and 3 enter at once, and 4 has to wait
  // for them.
  Frames(1);
  EXPECT_EQ(log, "0123");
  Frames(2);
  EXPECT_EQ(log, "01234");
}

TEST_F(Tasks, WhenAllTellsTheWorstOutcome) {
  TaskSource<> a, b;
  const Task<> all = WhenAll({a.GetTask(), b.GetTask(), FinishedTask()});
  a.SetCancelled();
  EXPECT_FALSE(all.IsCompleted());
  // Arrives after the cancellation and still wins: WhenAll waits for all its tasks, and an error
  // outweighs a cancellation.
  b.SetError(std::make_exception_ptr(Error("x")));
  EXPECT_TRUE(all.IsFailed());
  EXPECT_TRUE(all.Error() != nullptr);
}

TEST_F(Tasks, ALongQueueMayLeaveAtOnce) {
  Limiter limiter(1);
  int served = 0;
  const auto work = [](Limiter* limiter, int* served) -> Task<> {
    const Limiter::Place place = co_await limiter->Enter();
    ++*served;
  };
  // Takes the only place, so the tasks below all have to queue.
  Limiter::Place first = limiter.Enter().Result();
  for (int i = 0; i < 100'000; ++i) work(&limiter, &served).Forget();
  // Serves the whole queue within this one call. If each release resumed the next task on top of
  // itself, the stack would grow with the queue.
  first = nullptr;
  EXPECT_EQ(served, 100'000);
}

TEST_F(Tasks, ANewcomerPassesNoQueue) {
  Limiter limiter(1);
  const auto work = [](Limiter* limiter, std::string* log, char id, auto again) -> Task<> {
    {
      const Limiter::Place place = co_await limiter->Enter();
      *log += id;
    }
    // Here 'a' has given its place back and asks again while 'b' and 'c' are still in line, so 'A'
    // has to come last. The capital letter ends the recursion.
    if (id == 'a') again(limiter, log, 'A', again).Forget();
  };
  Limiter::Place first = limiter.Enter().Result();
  for (char id : {'a', 'b', 'c'}) work(&limiter, &log, id, work).Forget();
  first = nullptr;
  EXPECT_EQ(log, "abcA");
}

}  // namespace
}  // namespace zarn
