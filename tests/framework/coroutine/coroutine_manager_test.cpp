/*
 * Drives CoroutineManager by hand and reads from notes which routine ran in which tick, and in
 * what order. A routine is a list of steps, each giving what to wait for next: a time, a frame, or
 * nothing, which means the next tick. StartCoroutine runs the first step at once, and Tick moves
 * time and frame on and resumes what is due. The last test checks the priority queue on its own.
 */
#include "framework/coroutine/coroutine_manager.h"

#include <gtest/gtest.h>

#include "engine/bench.h"

namespace zarn::Moxa::Modules::Coroutine {
namespace {

using Step = std::function<Any()>;

// Notes its name at each step.
class Steps : public StepSequence {
 public:
  Steps(std::string name, std::vector<Step> steps) : name(std::move(name)), steps(std::move(steps)) {}
  // Notes the name also in the call that finds no step left, so a routine of two steps leaves
  // three notes.
  bool MoveNext() override {
    Bench::Note(name);
    if (next == steps.size()) return false;
    // The position moves on before the step runs, so a step that ticks the manager again doesn't
    // run itself a second time.
    current = steps[next++]();
    return true;
  }
  Any Current() const override { return current; }

 private:
  const std::string name;
  const std::vector<Step> steps;
  size_t next = 0;
  Any current;
};

Step Seconds(float seconds) {
  return [=] { return Any(Ref<Object>(MakeRef<WaitForSeconds>(seconds))); };
}
Step Frames(int32_t frames) {
  return [=] { return Any(Ref<Object>(MakeRef<WaitForFrame>(frames))); };
}
Step Nothing() {
  return [] { return Any(); };
}

class BattleRoutines : public testing::Test {
 protected:
  Bench bench;
  Ref<CoroutineManager> manager = MakeRef<CoroutineManager>();

  Ref<Coroutine> Start(const std::string& name, std::vector<Step> steps) {
    const auto routine = manager->StartCoroutine(MakeRef<Steps>(name, std::move(steps)));
    // Drops the note of the first step, which ran within StartCoroutine.
    Bench::TakeNotes();
    return routine;
  }
  std::string Tick(float seconds) {
    manager->Tick(seconds);
    return Bench::TakeNotes();
  }
};

TEST_F(BattleRoutines, WaitForTimeFramesAndTicks) {
  EXPECT_TRUE(Start("none", {})->IsDone);
  // Waits count from the present time and frame: "late" is due at 3.5, "early" at 3.0 and "frame"
  // in frame 12. The first tick reaches 2.9 and frame 11, so just "tick" runs; the second reaches
  // frame 12.
  manager->CurTime = 2.5f;
  manager->CurFrame = 10;
  Start("late", {Seconds(1)});
  Start("early", {Seconds(0.5f)});
  Start("frame", {Frames(2)});
  Start("tick", {Nothing()});
  EXPECT_EQ(Tick(0.4f), "tick");
  EXPECT_EQ(Tick(0), "frame");
  // They run by the time they are due, not in the order they were started.
  EXPECT_EQ(Tick(5), "early late");
  EXPECT_EQ(Tick(5), "");
  EXPECT_EQ(WaitForFrame(-3).Frame, 0);
  EXPECT_GT(WaitForSeconds(-3).Time, 0);
  EXPECT_THROW(WaitForSeconds(1).CompareTo(WaitForFrame(1)), InvalidCastError);
}

// The wait of 1 is over, the wait of 0 that follows is over at once, and the step after that still
// gets its turn among the routines that wait for a tick. That makes three runs in one tick.
TEST_F(BattleRoutines, RunTwiceInATickWhenTheirNextWaitIsOver) {
  Start("a", {Seconds(1), Seconds(0), Nothing(), Nothing()});
  EXPECT_EQ(Tick(1), "a a a");
  EXPECT_EQ(Tick(1), "a");
}

TEST_F(BattleRoutines, Stop) {
  const auto first = Start("first", {Seconds(1)});
  const auto second = Start("second", {Seconds(1)});
  EXPECT_TRUE(manager->StopCoroutine(first));
  EXPECT_FALSE(manager->StopCoroutine(first));
  EXPECT_EQ(Tick(1), "second");

  // Captured by reference, because the killer is started before its victim exists.
  Ref<Coroutine> victim;
  Start("killer", {Nothing(), [&] { return Any(manager->StopCoroutine(victim)); }});
  victim = Start("victim", {Nothing()});
  EXPECT_EQ(Tick(1), "killer") << "the other one had its turn in the same tick";
  EXPECT_TRUE(victim->IsDone);

  Ref<Coroutine> self;
  self = Start("self", {Frames(1), [&] { return Any(manager->StopCoroutine(self)); }, Nothing()});
  // Frames come before plain ticks, so "self" runs first. Having stopped itself inside its own
  // step, it doesn't go on to the next one, and the killer just ends.
  EXPECT_EQ(Tick(1), "self killer");
  EXPECT_TRUE(self->IsDone);
  EXPECT_EQ(Tick(1), "");
}

TEST_F(BattleRoutines, MayBeStoppedWithoutTheirManager) {
  const auto time = Start("time", {Seconds(1)}), frame = Start("frame", {Frames(1)}), tick = Start("tick", {Nothing()});
  // Called on the routines themselves, so the manager isn't told. It has to pass over them when
  // they come due.
  for (const auto& routine : {time, frame, tick}) routine->Stop();
  Start("other", {Seconds(0.5f), Frames(1)});
  EXPECT_EQ(Tick(2), "other");
  EXPECT_EQ(Tick(2), "other");
}

TEST_F(BattleRoutines, ErrorsLeaveTheOthersForTheNextTick) {
  Start("broken", {Seconds(1), []() -> Any { throw Error("broken"); }});
  Start("whole", {Seconds(2)});
  // "broken" is due at 1, before "whole" at 2, and its error leaves Tick at once. "whole" is
  // overdue by then and must run in the next tick, even if no time passes.
  EXPECT_THROW(manager->Tick(2), Error);
  Bench::TakeNotes();
  EXPECT_EQ(Tick(0), "whole");
}

TEST_F(BattleRoutines, MayCauseATickInsideATick) {
  const auto tick = [&] {
    for (int i = 0; i < 2; ++i) manager->StartCoroutine(MakeRef<Steps>("new", std::vector{Nothing()}));
    manager->Tick(0);
    return Any();
  };
  Start("outer", {Nothing(), tick});
  Start("next", {Nothing(), Nothing(), Nothing()});
  // Starting the two new ones gives "new new". The tick inside then visits "outer", "next" and
  // both new ones, and ends all but "next". Back outside, the first tick still has "next" to run.
  EXPECT_EQ(Tick(0), "outer new new outer next new new next");
}

TEST(PriorityQueue, TakesOutWhatIsInTheMiddle) {
  PriorityQueue<int> queue([](int a, int b) { return static_cast<float>(a - b); });
  // In a binary heap these stay where they are pushed: 10 lies above 11 and 12, and 2 above 3 and
  // 4. Taking out 11 puts the last one, 4, below 10, where it is too small to stay.
  for (const int number : {1, 10, 2, 11, 12, 3, 4}) queue.Push(number);
  EXPECT_TRUE(queue.Remove(11));  // the last one has to climb
  EXPECT_FALSE(queue.Remove(11));
  std::vector<int> order;
  while (!queue.Empty()) order.push_back(queue.Pop());
  EXPECT_EQ(order, (std::vector{1, 2, 3, 4, 10, 12}));
  // On an empty queue Peek gives the default value, while Pop throws.
  EXPECT_EQ(queue.Peek(), 0);
  EXPECT_THROW(queue.Pop(), InvalidOperationError);
  EXPECT_THROW(PriorityQueue<int>(nullptr), ArgumentError);
}

}  // namespace
}  // namespace zarn::Moxa::Modules::Coroutine
