/*
 * Steps MainLoop by hand and checks the order inside a frame, how long waits last, how
 * cancellation and worker results arrive, and what Shutdown leaves. Tasks run at once up to their
 * first wait; Step or Frames then moves them on, and the tests compare logs or task states.
 * Coroutine lambdas take their data as parameters, because these live in the coroutine frame while
 * captures would stay in the closure object.
 */
#include "engine/core/main_loop.h"

#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "engine/core/loop_fixture.h"
#include "engine/core/routine.h"

namespace zarn {
namespace {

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
  // Runs between the orders -5 and 5, so "late-update" in the log proves that a throwing hook does
  // not stop those after it.
  const auto broken = MainLoop::AddHook(FramePhase::Update, 0, [] { throw Error("broken"); });
  MainLoop::Post([&] {
    Note("posted");
    // Posted while posted calls are being run, so it has to wait for the next frame instead of
    // extending this one.
    MainLoop::Post([&] { Note("posted-again"); });
  });
  [](auto note) -> Task<> {
    co_await WaitEndOfFrame();
    note("end-of-frame");
  }([this](const char* n) {
                     Note(n);
                   }).Forget();
  MainLoop::Step(0.05);
  EXPECT_EQ(log, "posted fixed fixed early-update late-update tweens render end-of-frame destruction");
  EXPECT_NE(errors.find("broken"), std::string::npos);
  log.clear();
  // Dropping the handles removes the hooks, which leaves only the deferred post for the second
  // frame.
  hooks.clear();
  MainLoop::Step(0.001);
  EXPECT_EQ(log, "posted-again");
}

TEST_F(Loop, TasksWaitForFramesTimeAndConditions) {
  bool isOpen = true;
  const auto work = [](std::string* log, bool* isOpen) -> Task<int> {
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
  const Task<int> task = work(&log, &isOpen);
  EXPECT_EQ(log, "until0 ");
  // Each 0.1 s frame now counts as 0.05 s of game time, so 0.25 s takes five frames after frame 1
  // and ends in frame 6.
  FrameTime::timeScale = 0.5;
  Frames(8);
  EXPECT_EQ(log, "until0 next1 seconds6 ");
  EXPECT_EQ(task.Result(), 7);
}

TEST_F(Loop, AWaitThatBeginsInUpdateTakesAFrame) {
  int round = 0;
  const auto wait = [](std::string* log, int kind) -> Task<> {
    const int start = FrameTime::frameCount;
    switch (kind) {
      case 0: co_await WaitNextFrame(); break;
      case 1: co_await WaitSeconds(0); break;
      case 2: co_await WaitRealSeconds(-9); break;
      // Says no when first asked and yes the second time, so the task really has to wait.
      case 3: co_await WaitUntil([asked = 0]() mutable { return ++asked > 1; }); break;
      default: co_await WaitEndOfFrame();
    }
    *log += std::to_string(kind) + "+" + std::to_string(FrameTime::frameCount - start) + " ";
  };
  const auto hook = MainLoop::AddHook(FramePhase::Update, 0, [&] {
    if (round++ > 0) return;
    for (int kind = 0; kind < 5; ++kind) wait(&log, kind).Forget();
  });
  Frames(3);
  // The end of the frame still lies ahead when the hook starts the waits, hence 4+0. The others
  // take a frame even for zero or negative times.
  EXPECT_EQ(log, "4+0 0+1 1+1 2+1 3+1 ");
}

TEST_F(Loop, RealWaitsCountFromTheirMoment) {
  // The delay starts at 0.75 s and so ends at 1.25 s: a step of 1 falls short, and 0.25 more just
  // reaches it.
  FrameTime::sinceFrameBegan = [] { return 0.75; };  // late in a long frame
  const Task<> task = Delay(500);
  FrameTime::sinceFrameBegan = [] { return 0.0; };
  MainLoop::Step(1);
  EXPECT_FALSE(task.IsCompleted());
  MainLoop::Step(0.25);
  EXPECT_TRUE(task.IsCompleted());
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
    // Cancel does not resume the waiting task on the spot; that happens in the next frame.
    EXPECT_FALSE(task.IsCompleted());
    Frames(1);
    EXPECT_TRUE(task.IsCancelled()) << kind;
    EXPECT_THROW(task.Result(), CancelledError);
    EXPECT_TRUE(work(kind, source.Token()).IsCancelled()) << "cancelled before it waits";
  }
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
        // Also checks that a worker's error arrives on the main thread; otherwise the total is
        // spoilt beyond repair.
        if (!MainLoop::IsMainThread()) total = -1'000'000;
      }
    }
    co_return total;
  };
  const Task<int> total = sum(tasks);
  while (!total.IsCompleted()) MainLoop::Step(0);
  // 0 to 199 add up to 19900, and the failing 13 is missing, which leaves 19887.
  EXPECT_EQ(total.Result(), 199 * 200 / 2 - 13);
}

TEST_F(Loop, WorkersMayAskWhetherTheyAreCancelled) {
  CancellationSource source;
  const Task<> task = MainLoop::RunOnWorker([token = source.Token()] {
    while (!token.IsCancelled()) std::this_thread::yield();
    // Throwing is what ends the task as cancelled; a plain return would end it as done.
    token.ThrowIfCancelled();
  });
  MainLoop::Step(0);
  EXPECT_FALSE(task.IsCompleted());
  source.Cancel();
  while (!task.IsCompleted()) MainLoop::Step(0);
  EXPECT_TRUE(task.IsCancelled());
}

TEST_F(Loop, ShutdownLeavesNothingBehind) {
  auto alive = std::make_shared<int>();
  // Swallows five cancellations and then starts worker jobs, so cancelling its waits once is not
  // enough to end it.
  const auto stubborn = [](std::shared_ptr<int>) -> Task<> {
    for (int i = 0; i < 5; ++i) {
      try {
        co_await WaitSeconds(1000);
      } catch (const CancelledError&) {
      }
    }
    for (int i = 0; i < 3; ++i) {
      co_await MainLoop::RunOnWorker([] { std::this_thread::sleep_for(std::chrono::milliseconds(2)); });
    }
    co_await WaitNextFrame();
  };
  stubborn(alive).Forget();
  MainLoop::Shutdown();
  // The coroutine frame holds its own copy of the pointer, so a count of 1 shows that the frame
  // has been destroyed.
  EXPECT_EQ(alive.use_count(), 1);
}

TEST_F(Loop, ShutdownEndsAlthoughWorkDoesNot) {
  struct Ticker {
    static void Tick(int* count) {
      ++*count;
      // Posts itself again on each run, so the queue never gets empty.
      MainLoop::Post([count] { Tick(count); });
    }
  };
  const auto poll = [](int* count) -> Routine {
    for (;;) {
      try {
        co_await WaitNextFrame();
      } catch (const Error&) {
        ++*count;
      }
    }
  };
  Routines routines;
  for (int kind = 0; kind < 2; ++kind) {
    int count = 0;
    if (kind == 0) Ticker::Tick(&count);
    else routines.Start(poll(&count));
    // Neither kind of work ever ends, so Shutdown has to give up after the time limit and report
    // it.
    MainLoop::Shutdown(std::chrono::milliseconds(10));
    EXPECT_NE(TakeErrors().find("left behind"), std::string::npos) << kind;
    const int before = count;
    EXPECT_GT(before, 1);
    // What was left behind must not run again: count goes out of scope with this round of the
    // loop.
    Frames(2);
    EXPECT_EQ(count, before);
  }
}

TEST_F(Loop, TellsTheExitCodeUntilShutdown) {
  EXPECT_EQ(MainLoop::ExitCode(), std::nullopt);
  MainLoop::Quit(3);
  EXPECT_EQ(MainLoop::ExitCode(), 3);
  MainLoop::Shutdown();
  EXPECT_EQ(MainLoop::ExitCode(), std::nullopt);
}

}  // namespace
}  // namespace zarn
