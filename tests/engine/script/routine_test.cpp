/*
 * Runs JavaScript generators as coroutines of a component and steps frames by hand, noting how far
 * each one got. A yield can wait for a frame, for another coroutine, for a number of seconds or
 * for a task.
 */
#include "engine/bench.h"
#include "engine/script/samples.h"
#include "engine/script_bench.h"

namespace zarn {
namespace {

using namespace Moxa::Samples;

TEST_F(ScriptTest, GeneratorsAreRoutines) {
  Bench bench;
  Eval(
      "var steps = ''; const note = text => { steps += text + ' ' };"
      "const hero = new CS.Moxa.Samples.Hero(), object = CS.GameObject.Create(), lamp = "
      "object.AddComponent(CS.Moxa.Samples.Lamp);"
      "const short = lamp.StartCoroutine((function* () { yield; yield; note('short') })());"
      "lamp.StartCoroutine((function* () {"
      "  note('start'); yield; note('frame'); yield short; yield 0.05; note('seconds'); yield hero.Rest(); note('rested')"
      "})());"
      "const stopped = lamp.StartCoroutine((function* () { yield; note('never') })()); lamp.StopCoroutine(stopped);");
  // A coroutine runs up to its first yield as soon as it is started.
  EXPECT_EQ(Text("steps"), "start ");
  bench.Step();
  EXPECT_EQ(Text("steps"), "start frame ");
  bench.Step(3);
  EXPECT_EQ(Text("steps"), "start frame short ");
  bench.Step(4);
  EXPECT_EQ(Text("steps"), "start frame short seconds ");
  // No number of frames would get it past the task; only this result does.
  Eval<Ptr<Hero>>("hero")->rest.SetResult(1);
  bench.Step();
  EXPECT_EQ(Text("steps"), "start frame short seconds rested ");

  Eval("lamp.StartCoroutine((function* () { yield; throw new Error('lost') })())");
  bench.Step();
  // The error ends up in the log and doesn't escape from Step.
  EXPECT_NE(bench.TakeErrors().find("Error: lost"), std::string::npos);
}

}  // namespace
}  // namespace zarn
