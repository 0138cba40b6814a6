/*
 * Checks the layer that the scripts rest on: the table of script kinds, references to actors that
 * may be reused, error texts and calls that are put off. A kind lists steps for birth and end and
 * its own functions by name; the factory makes a script from it, and EventCall falls back on the
 * functions common to all actors. References compare the actor's UniqueId, so they go empty once
 * the body serves somebody else.
 */
#include "app/battle/actor/actor_js_factory.h"
#include "app/scripts/runtime/actor_js_kind.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/script_kind.h"
#include "app/scripts/runtime/timing.h"
#include "script_bench.h"

namespace zarn {
namespace {

TEST(ScriptKinds, SayWhatTheirClassesDo) {
  ScriptBench bench;
  ScriptKind& row = AllScriptKinds()["gss"];
  // The table is shared by the whole program, so the test keeps the entry and puts it back at its
  // last line.
  const ScriptKind before = row;
  std::string log;
  const auto step = [&](const char* name, bool goesOn) {
    return [&log, name, goesOn](ActorJs_base&) { return log += name, goesOn; };
  };
  row = {.born = {step("a", true), step("b", false), step("c", true)}, .gone = {step("d", true)}, .unknown = false};
  row.functions["Own"] = [&](ActorCall& c) { return log += c.As<ActorJs_kind>() ? "o" : "-", false; };
  // Adding appends to both lists. The birth steps become a, b, c, e, but b answers false and ends
  // the row there; the end steps d and f both run. With "o" from the function in between this
  // gives "abodf".
  row += {.born = {step("e", true)}, .gone = {step("f", true)}};

  const Ref<ActorJs_base> script = ActorJs_Factory::GetPool("gss", "")->Create();
  script->Actor = bench.hero;
  script->OnCreate();
  script->OnBorn();
  EXPECT_FALSE(script->EventCall("Own", "", {}));
  EXPECT_TRUE(script->EventCall("AddHPBuffDelay", "", {})) << "those that every actor has";
  EXPECT_FALSE(script->EventCall("NobodyKnowsThis", "", {}));
  script->OnDestroy();
  EXPECT_EQ(log, "abodf");
  EXPECT_FALSE(script->Actor);
  row = before;
}

TEST(ScriptKinds, KeptActorsAreForgottenWhenTheyServeAgain) {
  ScriptBench bench;
  Keep(bench.hero, "friend", bench.foe);
  const Held<PlayerObj> held = bench.foe;
  EXPECT_EQ(Kept(bench.hero, "friend"), bench.foe);
  // Only the number changes, the object stays the same, and that alone has to empty both kinds of
  // reference. With the old number back, held finds its actor again.
  const int32_t id = std::exchange(bench.foe->UniqueId, 999);  // the body of somebody else
  EXPECT_FALSE(held);
  EXPECT_FALSE(Kept(bench.hero, "friend"));
  bench.foe->UniqueId = id;
  EXPECT_TRUE(held);

  PerBattle<int> count;
  *count = 5;
  EXPECT_EQ(*count, 5);
  ActorJs_Factory::ClearAll();
  EXPECT_EQ(*count, 0);
}

// One line says which function it was, who called it, and how.
TEST(ScriptKinds, SayWhatWentWrong) {
  ScriptBench bench;
  const struct {
    const char *call, *function, *text;
  } cases[] = {
      {"AddBuff buff:'1126", "AddBuff", "buff:'1126"},
      {"NobodyKnowsThis num:2", "NobodyKnowsThis", "num:2"},
      {"SummonNpc summon_id:123", "SummonNpc", "summon_id:123"},
      {"CreateBullet bullet_id:123", "CreateBullet", "bullet_id:123"},
  };
  for (const auto& c : cases) {
    // The texts add up over calls, so they are cleared for each case; exactly one line may name
    // the function, its parameters and the actor's 103501.
    bench.errors.clear();
    bench.Run(c.call);
    const std::vector<std::string_view> lines = Split(bench.errors, "\n");
    const auto tells = [&](std::string_view line) {
      return line.find(c.function) != line.npos && line.find(c.text) != line.npos && line.find("103501") != line.npos;
    };
    EXPECT_EQ(std::count_if(lines.begin(), lines.end(), tells), 1) << c.call << ": " << bench.errors;
  }
}

TEST(ScriptKinds, CallsThatArePutOffKeepTheirTexts) {
  ScriptBench bench;
  bench.KnowBuff("it's \"big\"");
  const std::string done = bench.Do("", [&](const Any&) {
    // The text holds both kinds of quotes, so a parameter line put together without escaping would
    // break it. Three frames are enough for the delay of 0.01 to run out.
    Later(bench.hero, Fp::Point01, "AddBuff", {{"buff", "it's \"big\""}, {"dur", 12.55_fp}, {"hit_target", false}});
    bench.Frame(3);
  });
  EXPECT_EQ(done.find("hero: it's \"big\" 12.55 s by hero"), 0u) << done;
}

}  // namespace
}  // namespace zarn
