/*
 * Checks how coroutines started through Routines end: by themselves, by Stop or StopAll, by an
 * error or cancellation, or together with the Routines object. A Guard inside the coroutine writes
 * to the log when the frame is destroyed, which shows the exact moment.
 */
#include "engine/core/routine.h"

#include <memory>
#include <string>

#include "engine/core/loop_fixture.h"

namespace zarn {
namespace {

using RoutineTest = Loop;

TEST_F(RoutineTest, RoutinesEndWithTheirOwner) {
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
  // "inner" needs 0.05 s and ends in the first frame, "b" needs 0.15 s and ends in the second. The
  // error thrown by the outer routine does not disturb "b".
  Frames(3);
  EXPECT_EQ(log, "a-end inner-done inner-end outer-done b-done b-end ");
  EXPECT_NE(errors.find("in a routine"), std::string::npos);
  log.clear();
  routines.Start(step(&log, "c", 9));
  routines.StopAll();
  EXPECT_EQ(log, "c-begin c-end ");
  EXPECT_TRUE(routines.IsEmpty());
}

TEST_F(RoutineTest, ARoutineMayStopItselfAndWaitForTasks) {
  Routines routines;
  TaskSource<> source;
  const auto steps = [](std::string* log, Routines* routines, Task<> task) -> Routine {
    const Guard guard{[=] { *log += "unlocked"; }};
    co_await task;
    // A running routine cannot be destroyed under its own feet, so it goes on to its next co_await
    // and ends there.
    routines->StopAll();
    *log += "still-here ";
    co_await WaitNextFrame();
    *log += "never";
  };
  routines.Start(steps(&log, &routines, source.GetTask()));
  // Resumes the routine inside this call, so the log is complete without a frame.
  source.SetResult();
  EXPECT_EQ(log, "still-here unlocked");
  TaskSource<> late;
  log.clear();
  routines.Start(steps(&log, &routines, late.GetTask()));
  routines.StopAll();
  late.SetResult();
  EXPECT_EQ(log, "unlocked") << "the task no longer knows the routine";
}

TEST_F(RoutineTest, EndQuietlyWithWhatIsCancelled) {
  Routines routines;
  TaskSource<> source;
  const auto steps = [](Task<> task) -> Routine { co_await task; };
  routines.Start(steps(source.GetTask()));
  source.SetCancelled();
  EXPECT_TRUE(routines.IsEmpty());
  EXPECT_EQ(errors, "");
}

TEST_F(RoutineTest, MayDropItsOwner) {
  auto routines = std::make_unique<Routines>();
  const auto steps = [](std::unique_ptr<Routines>* routines, std::string* log) -> Routine {
    const Guard guard{[=] { *log += "unlocked"; }};
    co_await WaitNextFrame();
    // Both parameters point to locals of the test, not into the Routines object, so they stay
    // valid after this.
    routines->reset();
    *log += "still-here ";
    co_await WaitNextFrame();
    *log += "never";
  };
  routines->Start(steps(&routines, &log));
  Frames(2);
  EXPECT_EQ(log, "still-here unlocked");
}

}  // namespace
}  // namespace zarn
