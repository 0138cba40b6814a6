#include "app/battle/actor/actor_js_factory.h"
#include "app/scripts/runtime/script_kind.h"
#include "script_bench.h"

// Runs everything that there is, whatever comes along. Functions may fail, but not end the program, hang, or do
// something else the second time.

namespace zarn {
namespace {

using Kind = ScriptBench::Kind;

std::set<std::string> KnownNames(const std::string& section) {
  std::ifstream file(TEST_DATA "/names.txt");
  std::set<std::string> names;
  bool isWanted = false;
  for (std::string word; file >> word;) {
    if (word.front() == '[') isWanted = word == "[" + section + "]";
    else if (isWanted) names.insert(word);
  }
  return names;
}

template <class Map> std::vector<std::string> NamesOf(const Map& functions) {
  std::vector<std::string> names;
  for (const auto& [name, function] : functions) names.push_back(name);
  return names;
}

std::vector<std::string> AllNames(Kind kind) {
  switch (kind) {
    case Kind::Actor: return NamesOf(ActorFuncsJs::AllFuncs());
    case Kind::Buff: return NamesOf(BuffFuncsJs::AllFuncs());
    default: return NamesOf(TriggerFuncsJs::AllFuncs());
  }
}

class ScriptSweep : public testing::TestWithParam<std::pair<Kind, const char*>> {};

TEST_P(ScriptSweep, FunctionsBearNamesThatDataUses) {
  ScriptBench bench;
  const auto [kind, section] = GetParam();
  const std::set<std::string> known = KnownNames(section);
  for (const std::string& name : AllNames(kind)) EXPECT_TRUE(known.contains(name)) << name;
  RecordProperty("missing", static_cast<int>(known.size() - AllNames(kind).size()));
}

TEST_P(ScriptSweep, FunctionsDoTheSameAgain) {
  ScriptBench bench;
  const auto [kind, section] = GetParam();
  std::vector<std::string> cases{"", " | hit=0", " | hit=50 | all=0", " | hit=50 | all=1 | target", " | hurt=50 | all=1",
                                 " | hit=5000 | all=1", " | anything", " | foe+1102=5,1,3 | target"};
  if (kind != Kind::Trigger) cases.insert(cases.end(), {" | by foe | hit=50", " | by bullet | hit=50 | all=1"});
  for (const std::string& name : AllNames(kind)) {
    for (const std::string& given : cases) {
      const std::string line = name + given;
      const std::string first = bench.Run(line, kind);
      const int draws = bench.draws;
      EXPECT_EQ(first, bench.Run(line, kind)) << line;
      EXPECT_EQ(draws, bench.draws) << line;
      EXPECT_LT(draws, 10000) << line;
      EXPECT_EQ(first.find("NaN"), first.npos) << line << ": " << first;
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Tables, ScriptSweep,
                         testing::Values(std::pair{Kind::Actor, "Actor"}, std::pair{Kind::Buff, "Buff"},
                                         std::pair{Kind::Trigger, "Trigger"}),
                         [](const auto& tested) { return tested.param.second; });

TEST(ScriptKinds, LiveThroughAllTurnsOfAnActor) {
  ScriptBench bench;
  for (auto& [name, kind] : AllScriptKinds()) {
    const Ptr<ActorJsPoolForOneType> pool = ActorJs_Factory::GetPool(name, "");
    ASSERT_TRUE(pool) << "There is no class ActorJs_" << name;
    for (const Ptr<ActorBase>& actor : {Ptr<ActorBase>(bench.hero), Ptr<ActorBase>(bench.foe)}) {
      const Ref<ActorJs_base> script = pool->Create();
      script->Actor = actor;
      const auto turn = [&](auto step) {
        try {
          step();
        } catch (const Error& error) {
          ADD_FAILURE() << name << ": " << error.what();
        }
        bench.Frame();
      };
      turn([&] { script->OnCreate(); });
      turn([&] { script->OnBorn(); });
      turn([&] { script->OnCreateByBattleOK(); });
      for (const std::string& function : NamesOf(kind.functions.map)) {
        script->EventCall(function, "", {});
        script->EventCall(function, "", bench.MakeHit(bench.hero, bench.foe, 50));
        script->Actor = actor;
      }
      turn([&] { script->OnHPZero(); });
      turn([&] { script->OnDestroy(); });
      pool->Release(script);
    }
  }
  bench.TakeErrors();
}

}  // namespace
}  // namespace zarn
