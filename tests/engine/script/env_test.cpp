/*
 * Covers the life of a script environment: evaluation, CommonJS modules, error texts, promise
 * jobs, timers, console output, separation from other environments, disposal and time limits.
 * Modules come from the files a test puts into its loader. Timers move only when a test sets the
 * clock and calls Tick, so no test has to wait for them. Error texts are mostly compared by their
 * beginning, because a stack trace follows.
 */
#include "engine/core/frame_time.h"
#include "engine/script/samples.h"
#include "engine/script_bench.h"

namespace zarn {
namespace {

using namespace Moxa::Samples;
using testing::ExitedWithCode;

TEST_F(ScriptTest, Evaluates) {
  EXPECT_EQ(Eval<int>("1 + 2"), 3);
  EXPECT_EQ(Eval<bool>("null ?? true"), true);
  EXPECT_EQ((Eval<Delegate<int(int)>>("x => x + 1")(4)), 5);
  EXPECT_EQ(Eval<int>("'text'"), 0);  // doesn't fit
  // An object that can't become an Item yields null instead of an error.
  EXPECT_EQ(Eval<Ref<Item>>("({})"), nullptr);
  EXPECT_TRUE(ScriptObject::IsValid(Eval<Ref<ScriptObject>>("({})")));
  EXPECT_FALSE(ScriptObject::IsValid(Eval<Ref<ScriptObject>>("null")));
}

TEST_F(ScriptTest, Modules) {
  // Relative names start at the folder of the module that asks: '../names.json' from ui/parts/row
  // is ui/names.json. The last entry must never run, because 'count.js' means the module already
  // loaded as './count'.
  loader->files = {
      {"ui/list", "const {name} = require('./parts/row'); exports.text = name + require('rules').default.limit"},
      {"ui/parts/row", "exports.name = require('../names.json').row"},
      {"ui/names.json", R"({"row": "Row"})"},
      {"rules", "module.exports = {limit: 3}"},
      {"a", "exports.early = 1; exports.b = require('b').seen; exports.late = 2"},
      {"b", "const a = require('a'); exports.seen = [a.early, a.late].join()"},
      {"count", "globalThis.runs = (globalThis.runs ?? 0) + 1"},
      {"main.js", "require('./count'); require('count.js')"},
      {"count.js", "throw new Error('the same module')"},
  };
  EXPECT_EQ(Text("require('ui/list').text"), "Row3");
  // a and b require each other. b gets the exports of a as far as they are filled: early is 1,
  // late is still undefined, and join writes that as nothing.
  EXPECT_EQ(Text("require('a').b"), "1,");
  env.ExecuteModule("main.js");
  EXPECT_EQ(Text("runs"), "1");
}

TEST_F(ScriptTest, BrokenModules) {
  loader->files = {{"syntax", "let a = 1;\nlet = ;"},
                   {"data.json", "{\n\"a\": x}"},
                   {"es.mjs", ""},
                   {"late", "if (!globalThis.ready) throw new Error('too early'); exports.done = 1"}};
  EXPECT_EQ(ErrorOf("require('none')").substr(0, 43), "IoError: There is no script module 'none'.\n");
  EXPECT_EQ(ErrorOf("require('syntax')").substr(0, 48), "SyntaxError: Unexpected token ';'\nData/syntax:2\n");
  EXPECT_EQ(ErrorOf("require('data.json')").substr(0, 27), "FormatError: Data/data.json");
  EXPECT_EQ(ErrorOf("require('es.mjs')").substr(0, 39), "IoError: 'es.mjs' is no CommonJS module");
  EXPECT_EQ(ErrorOf("require('late')").substr(0, 16), "Error: too early");
  // A module that failed isn't remembered as loaded; the second require runs it again and
  // succeeds.
  EXPECT_EQ(Text("(ready = true, require('late').done)"), "1");
}

TEST_F(ScriptTest, ErrorsComeWholeThroughFourLayers) {
  loader->files = {{"deep", "exports.fail = () => {\n  throw new RangeError('deep');\n}"}};
  Eval("var hero = new CS.Moxa.Samples.Hero(), caught");
  // The error passes from the module through native Run, a script that catches and rethrows it,
  // and Run again. It must stay the same RangeError and keep the place where it was thrown; column
  // 23 is the parenthesis after RangeError.
  const std::string error = ErrorOf(
      "hero.Run(() => { try { hero.Run(() => require('deep').fail()) } catch (error) { caught = error; throw error } })");
  EXPECT_EQ(error.substr(0, 32), "RangeError: deep\n@Data/deep:2:23") << error;
  EXPECT_EQ(Text("caught instanceof RangeError"), "true");
  EXPECT_EQ(ErrorOf("hero.Run(() => hero.Fail('native'))").substr(0, 30), "InvalidOperationError: native\n");
  // A thrown value that is no error has no stack, so the text is complete.
  EXPECT_EQ(ErrorOf("throw 5"), "5");
}

TEST_F(ScriptTest, PromiseJobsRunWhenTheOutermostCallReturns) {
  // The job is queued first but runs last: the return of the inner function called by Run isn't
  // the end of the outermost call.
  Eval(
      "var steps = '', hero = new CS.Moxa.Samples.Hero();"
      "Promise.resolve().then(() => { steps += 'job ' }); hero.Run(() => { steps += 'inner ' }); steps += 'end '");
  EXPECT_EQ(Text("steps"), "inner end job ");
}

TEST_F(ScriptTest, Timers) {
  const double start = FrameTime::realtimeSinceStartup;
  // splice(0) empties the list while returning it, so each call reports only the steps of its own
  // tick.
  auto tickAt = [&](double seconds) {
    FrameTime::realtimeSinceStartup = start + seconds;
    env.Tick();
    return Text("steps.splice(0)");
  };
  Eval(
      "var steps = []; const add = step => steps.push(step);"
      "setTimeout(add, 200, 'b'); setTimeout(add, 100, 'a'); setTimeout(() => setTimeout(add, 0, 'next'));"
      "const every = setInterval(() => { add('i') }, 100); clearTimeout(setTimeout(add, 0, 'never'));"
      "setTimeout(() => { clearInterval(every) }, 250); setTimeout(() => { throw new Error('in a timer') }, 150)");
  // The timer without a delay is due but only sets another one, and that waits for the next tick
  // instead of running in this one.
  EXPECT_EQ(tickAt(0), "");
  // Due times decide the order: next was due at once, a and i at 0.1 seconds.
  EXPECT_EQ(tickAt(0.1), "next,a,i");
  EXPECT_EQ(tickAt(0.2), "b,i");
  // The failing timer was due at 0.15 seconds. Its error is logged, and b and i still ran in the
  // same tick.
  EXPECT_EQ(TakeErrors().substr(0, 17), "Error: in a timer");
  EXPECT_EQ(tickAt(0.25), "");
  // Even after a long jump the cleared interval stays silent.
  EXPECT_EQ(tickAt(9), "");
}

TEST_F(ScriptTest, Console) {
  Eval("console.log('a', 1, [1, {b: 2}], null, undefined, 5n, new CS.Moxa.Samples.Hero()); console.error(new Error('bad'))");
  // Objects inside arrays are written as JSON, a bigint without its n. Errors go to a log of their
  // own.
  EXPECT_EQ(TakeLog(), "a 1 [1,{\"b\":2}] null undefined 5 [object Hero]\n");
  EXPECT_EQ(TakeErrors().substr(0, 10), "Error: bad");
}

TEST_F(ScriptTest, FailedPromisesAreLogged) {
  // Both promises fail during the same script, but the second gets its handler before the script
  // ends and so must not be reported.
  Eval("(async () => { throw new Error('lost') })(); (async () => { throw new Error('handled') })().catch(() => {})");
  const std::string errors = TakeErrors();
  EXPECT_NE(errors.find("Error: lost"), errors.npos);
  EXPECT_EQ(errors.find("handled"), errors.npos);
}

TEST_F(ScriptTest, EnvironmentsShareNothing) {
  ScriptEnv other(loader);
  Eval("globalThis.mine = 1; Array.prototype.extra = 1; CS.Moxa.Samples.Hero.extra = 1");
  // Only typeof yields a word here; join writes the two undefined values as nothing.
  EXPECT_EQ(other.Eval<std::string>("[typeof mine, [].extra, CS.Moxa.Samples.Hero.extra].join()"), "undefined,,");
  Ref<Hero> hero = MakeRef<Hero>();
  // Both environments get the same native hero, so the next steps can try to pass a script object
  // from one to the other through it.
  for (ScriptEnv* one : {&env, &other}) one->Eval<AnyFunction>("hero => { globalThis.hero = hero }")(AnyList{hero});
  other.Eval("hero.anything = {}");
  EXPECT_EQ(ErrorOf("hero.anything").substr(0, 58), "ConversionError: an object of another script environment\n@");
  other.Dispose();
  // Disposing of one environment leaves the hero usable in the other.
  EXPECT_EQ(Eval<int>("hero.level"), 1);
}

TEST_F(ScriptTest, DisposedEnvironmentsAreSkipped) {
  Ref<Hero> hero = MakeRef<Hero>();
  Eval<AnyFunction>("hero => { globalThis.hero = hero }")(AnyList{hero});
  // Leaves a listener, a delegate and a script object in native hands, all of which outlast the
  // environment.
  Eval(
      "hero.item = new CS.Moxa.Samples.Item(); hero.item.onUsed.add(() => { throw new Error('called') });"
      "hero.rule = x => x; hero.script = {}");
  env.Dispose();
  // A second call does nothing.
  env.Dispose();
  EXPECT_FALSE(env.IsAlive());
  hero->item->Use(1);
  // A delegate without its environment returns the default value; a living one would return 5.
  EXPECT_EQ(hero->rule(5), 0);
  EXPECT_FALSE(ScriptObject::IsValid(hero->script));
  // Tick and Collect are harmless after disposal, while Eval throws.
  env.Tick();
  env.Collect();
  EXPECT_THROW(env.Eval("1"), DisposedError);
}

TEST_F(ScriptTest, CannotBeDisposedOfByItsOwnScripts) {
  // Reaches Dispose from within a running script. The error goes to that script, which can catch
  // it, and the environment stays alive.
  const AnyFunction dispose = [this](std::span<const Any>) -> Any { return env.Dispose(), Any(); };
  EXPECT_EQ(
      Eval<AnyFunction>("dispose => { try { dispose() } catch (error) { return error.name } }")(AnyList{dispose}).ToText(),
      "InvalidOperationError");
  EXPECT_TRUE(env.IsAlive());
  env.Dispose();
  EXPECT_FALSE(env.IsAlive());
}

TEST_F(ScriptTest, EndsWithItsLastCallWhenDroppedInside) {
  Own<ScriptEnv> inner = MakeOwn<ScriptEnv>(loader);
  // Gives up the only owner while a script of that environment is still on the stack. The call
  // must finish its work, map and join included, before the environment ends.
  const AnyFunction drop = [&](std::span<const Any>) -> Any { return inner = nullptr, Any(); };
  const AnyFunction call = inner->Eval<AnyFunction>("drop => { drop(); return [1, 2].map(x => x * 2).join() }");
  EXPECT_EQ(call(AnyList{drop}).ToText(), "2,4");
  // Once it has ended, the function is empty.
  EXPECT_FALSE(call);
}

TEST_F(ScriptTest, DroppedValuesAreFreed) {
  Eval(
      "var made = 0; const seen = [];"
      "var make = () => { const object = {}; if (made++ % 1000 === 0) seen.push(new WeakRef(object)); return object }");
  const AnyFunction make = Eval<AnyFunction>("make");
  // Each call hands an object to native code, which drops it at once. Every thousandth is watched
  // through a WeakRef, which doesn't keep it alive.
  for (int i = 0; i < 1'000'000; ++i) make({});
  env.Collect();
  EXPECT_EQ(Eval<int>("seen.length"), 1000);
  EXPECT_LT(Eval<int>("seen.filter(reference => reference.deref()).length"), 10);
}

TEST(ScriptLimitsTest, EndlessLoopsBecomeErrors) {
  ScriptEnv env(std::make_shared<MemoryLoader>(), {.runSeconds = 0.2});
  // Puts a native call between two scripts, so that the stop also has to pass through native code.
  const AnyFunction run = [](std::span<const Any> given) { return given[0].ToFunction()({}); };
  env.Eval<AnyFunction>("run => { globalThis.run = run }")(AnyList{run});
  // The last script catches the stop and starts another endless loop, so catching must not buy it
  // a way to run on.
  for (const char* text : {"function spin() { for (;;); }\nspin()", "run(() => { for (;;); })",
                           "try { run(() => { for (;;); }) } catch { for (;;); }"}) {
    try {
      env.Eval(text, "endless");
      ADD_FAILURE() << text;
    } catch (const ScriptError& error) {
      EXPECT_EQ(std::string(error.what()).substr(0, 56), "A script was stopped: it ran for more than 0.2 seconds.\n")
          << error.what();
      EXPECT_NE(std::string(error.what()).find("endless:"), std::string::npos) << error.what();
    }
    // A stopped script leaves the environment usable, and the time it used up doesn't count
    // against the next one.
    EXPECT_EQ(env.Eval<int>("(() => { let sum = 0; for (let i = 0; i < 1e5; i++) sum += 1; return sum })()"), 100'000);
  }
}

TEST(ScriptLimitsDeathTest, EndlessPromisesEndTheProgram) {
  // This style starts the test program anew for the child instead of only forking, which matters
  // when other threads may be running.
  testing::GTEST_FLAG(death_test_style) = "threadsafe";
  // Each await queues the next job, so the queue never runs empty and Eval never returns. No
  // script can be handed an error here; the process ends with code 70.
  EXPECT_EXIT(
      {
        ScriptEnv env(std::make_shared<MemoryLoader>(), {.promiseSeconds = 0.3});
        env.Eval("(async () => { for (;;) await null })()");
      },
      ExitedWithCode(70), "Scripts never came back");
}

}  // namespace
}  // namespace zarn
