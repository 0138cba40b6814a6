/*
 * Measures the frame loop with ten thousand waiting routines, the cost of one task awaiting
 * another, and a thousand posted callbacks per step. The routines are started before timing
 * begins, so Frame times the steps alone.
 */
#include <benchmark/benchmark.h>

#include "engine/core/main_loop.h"
#include "engine/core/routine.h"
#include "engine/core/wait.h"

using namespace zarn;

namespace {

constexpr int waiters = 10'000;

// Frames in which so many routines wait for something.
void Frame(benchmark::State& state, Routine (*steps)()) {
  Routines routines;
  for (int i = 0; i < waiters; ++i) routines.Start(steps());
  for (auto _ : state) MainLoop::Step(0.01);
}

BENCHMARK_CAPTURE(Frame, ThatResumesAll, []() -> Routine {
  for (;;) co_await WaitNextFrame();
});
BENCHMARK_CAPTURE(Frame, ThatAsksAll, []() -> Routine { co_await WaitUntil([] { return false; }); });
// At 0.01 seconds a step, this wait would take 10^11 steps, so no routine wakes up during the
// measurement.
BENCHMARK_CAPTURE(Frame, ThatLetsAllSleep, []() -> Routine { co_await WaitSeconds(1e9); });

void TaskThatWaitsForAnother(benchmark::State& state) {
  const auto twice = [](Task<int> task) -> Task<int> { co_return 2 * co_await task; };
  for (auto _ : state) {
    TaskSource<int> source;
    const Task<int> task = twice(source.GetTask());
    // The result arrives after the second task has been made from the first, and comes out
    // doubled, as 42.
    source.SetResult(21);
    benchmark::DoNotOptimize(task.Result());
  }
}
BENCHMARK(TaskThatWaitsForAnother);

void AThousandPosts(benchmark::State& state) {
  for (auto _ : state) {
    for (int i = 0; i < 1000; ++i) MainLoop::Post([] {});
    // The step belongs to each iteration, so posts don't pile up from one to the next.
    MainLoop::Step(0.01);
  }
}
BENCHMARK(AThousandPosts);

}  // namespace
