/*
 * Runs generator functions as coroutines of a manager that the test ticks by hand, comparing the
 * notes after each tick.
 */
#include "host/script_host.h"

namespace zarn {
namespace {

TEST_F(ScriptHost, RoutinesOfBattlesAreGenerators) {
  const auto manager = Start();
  ScriptEnv& env = *manager->Env();
  TakeNotes();
  env.Eval(R"(
    const {CoroutineManager, WaitForSeconds, WaitForFrame} = CS.Moxa.Modules.Coroutine;
    globalThis.battle = new CoroutineManager();
    battle.StartCoroutine((function* () {
      notes.push('begin');
      yield new WaitForSeconds(1);
      notes.push('second');
      yield new WaitForFrame(2);
      notes.push('frames');
      yield 7;
      notes.push('end');
    })());
    globalThis.stopped = battle.StartCoroutine((function* () { yield; notes.push('never'); })());
    battle.StopCoroutine(stopped);
  )");
  EXPECT_EQ(TakeNotes(), "begin");
  // At 0.5 seconds a tick, one second takes two ticks and the wait for two frames two more.
  // Yielding 7 costs no tick, so "frames" and "end" come together.
  const char* const ticks[] = {"", "second", "", "frames end", ""};
  for (const char* notes : ticks) {
    env.Eval("battle.Tick(0.5)");
    EXPECT_EQ(TakeNotes(), notes);
  }
}

}  // namespace
}  // namespace zarn
