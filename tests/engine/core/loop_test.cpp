#include <gtest/gtest.h>

#include <atomic>
#include <string>
#include <thread>

#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/main_loop.h"
#include "engine/core/routine.h"
#include "engine/core/wait.h"

namespace zarn {
namespace {

class Loop : public testing::Test {
 protected:
  std::string log;
  std::string errors;
  LogSink before = SetLogSink([this](LogLevel, std::string_view, std::string_view text) { errors += text; });
  void Note(std::string_view note) { (log += log.empty() ? "" : " ") += note; }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) MainLoop::Step(0.1);
  }
  ~Loop() override {
    MainLoop::Shutdown();
    EXPECT_TRUE(WaitList::IsEmpty());
    SetLogSink(before);
  }
};

struct Guard {
  std::function<void()> end;
  ~Guard() { end(); }
};

TEST_F(Loop, RunsTheFrameInItsOrder) {
  std::vector<MainLoop::Hook> hooks;
  const auto add = [&](FramePhase phase, int order, const char* name) {
    hooks.push_back(MainLoop::AddHook(phase, order, [this, name] { Note(name); }));
  };
  add(FramePhase::Render, 0, "render");
  add(FramePhase::Update, 5, "late-update");
  add(FramePhase::Update, -5, "early-update");
  add(FramePhase::FixedUpdate, 0, "fixed");
  add(FramePhase::Tweens, 0, "tweens");
  add(FramePhase::Destruction, 0, "destruction");
  const auto broken = MainLoop::AddHook(FramePhase::Update, 0, [] { throw Error("broken"); });
  [](Loop* self) -> Task<> {
    co_await WaitNextFrame();
    static_cast<void>(self);
  }(this).Forget();
  MainLoop::Post([&] {
    Note("posted");
    MainLoop::Post([&] { Note("posted-again"); });
  });
  [](auto note) -> Task<> {
    co_await WaitEndOfFrame();
    note("end-of-frame");
  }([this](const char* n) { Note(n); }).Forget();
  MainLoop::Step(0.05);
  EXPECT_EQ(log, "posted fixed fixed early-update late-update tweens render end-of-frame destruction");
  EXPECT_NE(errors.find("broken"), std::string::npos);
  log.clear();
  hooks.clear();
  MainLoop::Step(0.001);
  EXPECT_EQ(log, "posted-again");
}

TEST_F(Loop, TasksWaitForFramesTimeAndConditions) {
  bool isOpen = true;
  const auto work = [](Loop* self, std::string* log, bool* isOpen) -> Task<int> {
    static_cast<void>(self);
    const int start = FrameTime::frameCount;
    const auto note = [&](const char* name) { *log += name + std::to_string(FrameTime::frameCount - start) + " "; };
    co_await WaitUntil([=] { return *isOpen; });
    note("until");
    co_await WaitNextFrame();
    note("next");
    co_await WaitSeconds(0.25);
    note("seconds");
    co_return 7;
  };
  const Task<int> task = work(this, &log, &isOpen);
  EXPECT_EQ(log, "until0 ");
  FrameTime::timeScale = 0.5;
  Frames(8);
  EXPECT_EQ(log, "until0 next1 seconds6 ");
  EXPECT_EQ(task.Result(), 7);
}

TEST_F(Loop, EveryWaitEndsCancelled) {
  for (int kind = 0; kind < 5; ++kind) {
    CancellationSource source;
    const auto work = [](int kind, CancellationToken token) -> Task<> {
      switch (kind) {
        case 0: co_await WaitNextFrame(token); break;
        case 1: co_await WaitEndOfFrame(token); break;
        case 2: co_await WaitSeconds(100, token); break;
        case 3: co_await Delay(100'000, token); break;
        default: co_await WaitUntil([] { return false; }, token);
      }
    };
    const Task<> task = work(kind, source.Token());
    source.Cancel();
    EXPECT_FALSE(task.IsCompleted());
    Frames(1);
    EXPECT_TRUE(task.IsCancelled()) << kind;
    EXPECT_THROW(task.Result(), CancelledError);
    EXPECT_TRUE(work(kind, source.Token()).IsCancelled()) << "cancelled before it waits";
  }
}

TEST_F(Loop, FailuresReachEveryAwaiterOrTheLog) {
  TaskSource<int> source;
  const auto twice = [](Task<int> task) -> Task<int> { co_return 2 * co_await task; };
  const Task<int> a = twice(source.GetTask()), b = twice(source.GetTask());
  source.SetError(std::make_exception_ptr(Error("no luck")));
  EXPECT_TRUE(a.IsFailed());
  EXPECT_THROW(a.Result(), Error);
  EXPECT_NE(Describe(b.Error()).find("no luck"), std::string::npos);
  EXPECT_EQ(errors, "");
  []() -> Task<> {
    co_await WaitNextFrame();
    throw Error("unseen");
  }().Forget();
  Frames(1);
  EXPECT_NE(errors.find("unseen"), std::string::npos);
}

TEST_F(Loop, FramesAreGoneWhenWaitersGoOn) {
  std::string order;
  TaskSource<> gate;
  const auto inner = [](std::string* order, Task<> gate) -> Task<> {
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

TEST_F(Loop, RoutinesEndWithTheirOwner) {
  Routines routines;
  const auto step = [](std::string* log, const char* name, double seconds) -> Routine {
    const Guard guard{[=] { *log += std::string(name) + "-end "; }};
    *log += std::string(name) + "-begin ";
    co_await WaitSeconds(seconds);
    *log += std::string(name) + "-done ";
  };
  const auto nested = [](std::string* log, auto step) -> Routine {
    co_await step(log, "inner", 0.05);
    *log += "outer-done ";
    throw Error("in a routine");
  };
  const auto first = routines.Start(step(&log, "a", 0.15));
  const auto second = routines.Start(step(&log, "b", 0.15));
  routines.Start(nested(&log, step));
  EXPECT_EQ(log, "a-begin b-begin inner-begin ");
  log.clear();
  routines.Stop(first);
  EXPECT_EQ(log, "a-end ");
  EXPECT_FALSE(first);
  Frames(3);
  EXPECT_EQ(log, "a-end inner-done inner-end outer-done b-done b-end ");
  EXPECT_NE(errors.find("in a routine"), std::string::npos);
  log.clear();
  routines.Start(step(&log, "c", 9));
  routines.StopAll();
  EXPECT_EQ(log, "c-begin c-end ");
  EXPECT_TRUE(routines.IsEmpty());
}

TEST_F(Loop, ARoutineMayStopItselfAndWaitForTasks) {
  Routines routines;
  TaskSource<> source;
  const auto steps = [](std::string* log, Routines* routines, Task<> task) -> Routine {
    const Guard guard{[=] { *log += "unlocked"; }};
    co_await task;
    routines->StopAll();
    *log += "still-here ";
    co_await WaitNextFrame();
    *log += "never";
  };
  routines.Start(steps(&log, &routines, source.GetTask()));
  source.SetResult();
  EXPECT_EQ(log, "still-here unlocked");
  TaskSource<> late;
  log.clear();
  routines.Start(steps(&log, &routines, late.GetTask()));
  routines.StopAll();
  late.SetResult();
  EXPECT_EQ(log, "unlocked") << "the task no longer knows the routine";
}

TEST_F(Loop, WorkersHandOverToTheMainThread) {
  std::vector<Task<int>> tasks;
  for (int i = 0; i < 200; ++i) {
    tasks.push_back(MainLoop::RunOnWorker([i] {
      if (MainLoop::IsMainThread() || i == 13) throw Error("worker");
      return i;
    }));
  }
  const auto sum = [](std::vector<Task<int>> tasks) -> Task<int> {
    int total = 0;
    for (const Task<int>& task : tasks) {
      try {
        total += co_await task;
      } catch (const Error&) {
        if (!MainLoop::IsMainThread()) total = -1'000'000;
      }
    }
    co_return total;
  };
  const Task<int> total = sum(tasks);
  while (!total.IsCompleted()) MainLoop::Step(0);
  EXPECT_EQ(total.Result(), 199 * 200 / 2 - 13);
}

TEST_F(Loop, ShutdownLeavesNothingBehind) {
  auto alive = std::make_shared<int>();
  const auto stubborn = [](std::shared_ptr<int>) -> Task<> {
    for (int i = 0; i < 5; ++i) {
      try {
        co_await WaitSeconds(1000);
      } catch (const CancelledError&) {
      }
    }
    co_await MainLoop::RunOnWorker([] { std::this_thread::sleep_for(std::chrono::milliseconds(5)); });
    co_await WaitNextFrame();
  };
  stubborn(alive).Forget();
  MainLoop::Shutdown();
  EXPECT_EQ(alive.use_count(), 1);
}

TEST_F(Loop, ALimiterServesInOrder) {
  Limiter limiter(2);
  const auto work = [](Limiter* limiter, std::string* log, int id) -> Task<> {
    const Limiter::Place place = co_await limiter->Enter();
    *log += std::to_string(id);
    co_await WaitNextFrame();
  };
  for (int i = 0; i < 5; ++i) work(&limiter, &log, i).Forget();
  EXPECT_EQ(log, "01");
  Frames(1);
  EXPECT_EQ(log, "0123");
  Frames(2);
  EXPECT_EQ(log, "01234");
}

TEST_F(Loop, WhenAllTellsTheWorstOutcome) {
  TaskSource<> a, b;
  const Task<> all = WhenAll({a.GetTask(), b.GetTask(), FinishedTask()});
  a.SetCancelled();
  EXPECT_FALSE(all.IsCompleted());
  b.SetError(std::make_exception_ptr(Error("x")));
  EXPECT_TRUE(all.IsFailed());
  EXPECT_TRUE(all.Error() != nullptr);
}

TEST(FrameTimes, TellOfTicksAndFileTimes) {
  const MachineClock::WallTime moment(std::chrono::seconds(1'700'000'000));
  EXPECT_EQ(ToTicks(moment), 638'355'968'000'000'000 + 0);
  EXPECT_EQ(ToFileTime(moment), 133'444'736'000'000'000);
  EXPECT_EQ(FromTicks(ToTicks(moment)), moment);
}

}  // namespace
}  // namespace zarn
