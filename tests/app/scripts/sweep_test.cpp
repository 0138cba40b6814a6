/*
 * Sweeps over the tables of actor, buff and trigger functions and over the script kinds, checking
 * what must hold for a whole table instead of single results. Names that data calls or that the
 * preload config mentions are looked up among the existing functions. The table functions are run
 * in several situations, once seen and once unseen, and must give the same text and number of
 * draws. Script objects are taken from their pools, led through their turns and given back, to
 * find errors and values left behind. ReadCalledNames and FindFunctions use the same section names
 * as keys, which is what makes them comparable.
 */
#include <cstring>
#include <optional>

#include "app/battle/actor/actor_js_factory.h"
#include "app/battle/battle_effects.h"
#include "app/battle/battle_sounds.h"
#include "app/battle/preload/cs_script_preload_config.h"
#include "app/scripts/runtime/script_kind.h"
#include "script_bench.h"

// Runs everything that there is, whatever comes along. Functions may fail, but not end the program, hang, or do
// something else the second time.

namespace zarn {
namespace {

using Kind = ScriptBench::Kind;

// The functions that data of large games calls, of which our content names only a few: of "Actor", "Buff", "Trigger" and of
// each class of actors. Others may be added freely.
std::map<std::string, std::set<std::string>> ReadCalledNames() {
  std::map<std::string, std::set<std::string>> read;
  std::ifstream file(TEST_DATA "/names.txt");
  std::set<std::string>* names = nullptr;
  for (std::string word; file >> word;) {
    // "[Actor]" opens the section "Actor". The pointer stays valid while further sections are
    // added, since a std::map does not move its elements. The file has to begin with a section,
    // because names is null until then.
    if (word.front() == '[') names = &read[word.substr(1, word.size() - 2)];
    else names->insert(word);
  }
  return read;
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

// By the same sections
std::map<std::string, std::set<std::string>> FindFunctions() {
  const auto asSet = [](const std::vector<std::string>& names) { return std::set<std::string>(names.begin(), names.end()); };
  std::map<std::string, std::set<std::string>> found{{"Actor", asSet(AllNames(Kind::Actor))},
                                                     {"Buff", asSet(AllNames(Kind::Buff))},
                                                     {"Trigger", asSet(AllNames(Kind::Trigger))}};
  // The prefix matches the module names in the preload config and the sections of the names file:
  // the kind citie is found as ActorJs_citie.
  for (const auto& [name, kind] : AllScriptKinds()) found["ActorJs_" + name] = asSet(NamesOf(kind.functions.map));
  return found;
}

// The text beside the kind names the test instance.
class ScriptSweep : public testing::TestWithParam<std::pair<Kind, const char*>> {};

TEST(ScriptFunctions, AreThereForAllThatDataCalls) {
  ScriptBench bench;
  const auto functions = FindFunctions();
  // Gathers all gaps in one string, so that a single failure lists them together. A section that
  // is missing altogether appears once, without its names.
  std::string missing;
  for (const auto& [section, names] : ReadCalledNames()) {
    const auto found = functions.find(section);
    if (found == functions.end()) missing += " " + section;
    for (const std::string& name : names) {
      if (found != functions.end() && !found->second.contains(name)) missing += " " + section + "." + name;
    }
  }
  EXPECT_EQ(missing, "");
}

// They tell of effects and sounds that the sample lacks.
std::string WithoutErrors(std::string done) {
  // The order matters: "damage 40; error" first loses "error" and then the "; " that is left at
  // its end. A lone "error" becomes empty and so counts as "nothing", just like a function that
  // did nothing.
  for (const std::string end : {"error", "; "}) {
    if (done.ends_with(end)) done.resize(done.size() - end.size());
  }
  return done.empty() ? "nothing" : done;
}

// The first time with effects and sounds, the second without anything to see.
TEST_P(ScriptSweep, FunctionsDoTheSameAgain) {
  const auto [kind, section] = GetParam();
  // Each entry is appended to the function's name and makes one line for the bench, the first
  // being the bare name.
  std::vector<std::string> cases{"",
                                 " | hit=0",
                                 " | hit=50 | all=0",
                                 " | hit=50 | all=1 | target",
                                 " | hurt=50 | all=1",
                                 " | hit=5000 | all=1",
                                 " | anything",
                                 " | foe+1102=5,1,3 | target"};
  // Triggers are not run with another source of the hit; actor and buff functions are.
  if (kind != Kind::Trigger) cases.insert(cases.end(), {" | by foe | hit=50", " | by bullet | hit=50 | all=1"});
  // For each line the text and the number of draws from its first run.
  std::map<std::string, std::pair<std::string, int>> done;
  for (const bool isSeen : {true, false}) {
    // Each pass has a bench of its own and runs the same lines in the same order, so whatever one
    // line leaves to the next is alike in both.
    ScriptBench bench(isSeen);
    // Declared after the bench, so sounds and effects are gone before it is.
    const std::optional<BattleSounds> sounds = isSeen ? std::make_optional<BattleSounds>() : std::nullopt;
    const std::optional<BattleEffects> effects = isSeen ? std::make_optional<BattleEffects>() : std::nullopt;
    for (const std::string& name : AllNames(kind)) {
      if (name == "Repeat_level14_aside") continue;  // asks whether the player hears anything
      for (const std::string& given : cases) {
        const std::string line = name + given;
        const std::string now = WithoutErrors(bench.Run(line, kind));
        // The first pass stores its result and compares it with itself. In the second, try_emplace
        // keeps the stored one, which makes the comparison real.
        const auto [first, isNew] = done.try_emplace(line, now, bench.draws);
        EXPECT_EQ(first->second, std::pair(now, bench.draws)) << line;
        EXPECT_LT(bench.draws, 10000) << line;
        // Needs its own check, as a NaN that turns up in both passes would compare equal as text.
        EXPECT_EQ(now.find("NaN"), now.npos) << line << ": " << now;
      }
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Tables, ScriptSweep,
                         testing::Values(std::pair{Kind::Actor, "Actor"}, std::pair{Kind::Buff, "Buff"},
                                         std::pair{Kind::Trigger, "Trigger"}),
                         [](const auto& tested) { return tested.param.second; });

// What is loaded ahead belongs to a function.
TEST(ScriptKinds, AreKnownWhereTheirSpawnsAreLoaded) {
  ScriptBench bench;
  // Emptied first, so that only the rows that InitPreLoadConfig adds are counted.
  CsScriptPreloadConfig::PreloadConfig.clear();
  CsScriptPreloadConfig::InitPreLoadConfig();
  const auto existing = FindFunctions();
  std::map<std::string, int> rows;
  std::string unknown;
  for (const auto& [module, functions] : CsScriptPreloadConfig::PreloadConfig) {
    const bool isClass = module.starts_with("ActorJs_");
    // "BuffFuncs" loses five letters and becomes the section "Buff"; class modules already bear
    // the name of their section. An unknown module makes at() throw.
    const std::set<std::string>& known = existing.at(isClass ? module : module.substr(0, module.size() - strlen("Funcs")));
    for (const auto& [function, load] : functions) {
      ++rows[isClass ? "classes" : module];
      if (!known.contains(function)) unknown += " " + module + "." + function;
    }
  }
  // The exact count keeps the test from passing on an empty config, where no function could be
  // unknown. It has to follow when rows for classes are added or removed.
  EXPECT_EQ(rows["classes"], 196);
  EXPECT_EQ(unknown, "");
}

// Objects are told apart only as there or not there, so replacing one object by another does not
// show.
std::string TextOf(const Any& object, const std::string& member) {
  const Any value = GetMember(object, member);
  if (value.GetKind() == Any::Kind::Object) return value.ToObject() ? "somebody" : "nobody";
  return value.ToString();
}

// Fields of script objects that the next actor takes over. All others begin anew with it.
TEST(ScriptKinds, LeaveLittleToTheNextActor) {
  ScriptBench bench;
  std::string left;
  for (const auto& [name, kind] : AllScriptKinds()) {
    const Ptr<ActorJsPoolForOneType> pool = ActorJs_Factory::GetPool(name, "");
    const Ref<ActorJs_base> script = pool->Create();
    const Any self{Ref<Object>(script)};
    std::map<std::string, std::string> marked;
    for (const auto& [owner, field] : TypeOf(*script)->AllFields()) {
      // Leaves out what cannot be marked as a plain field of the object, and the fields that
      // ActorJs_base itself declares.
      if (field->isStatic || field->isReadOnly || field->IsProperty() || owner == &TypeOf<ActorJs_base>()) continue;
      const std::string member(field->name);
      const std::string before = TextOf(self, member);
      // Marks of different types are tried until one changes the field's text. One that throws an
      // Error or leaves the text as it was, such as true in a field that is already true, gives
      // way to the next. Fields that no mark changes are not examined.
      for (const Any& mark : {Any(true), Any(7), Any(Fp(7)), Any(Fp2{7, 7}), Any("left"), Any(Ref<Object>(bench.foe))}) {
        try {
          SetMember(self, member, mark);
          if (TextOf(self, member) == before) continue;
          marked[member] = TextOf(self, member);
          break;
        } catch (const Error&) {
        }
      }
    }
    pool->Release(script);
    // The pool must hand out the very same object. With a fresh one there would be no marks to
    // find, and the test would pass without having tested anything.
    ASSERT_EQ(pool->Create(), script);
    script->Actor = bench.hero;
    script->OnCreate();
    script->OnBorn();
    for (const auto& [member, value] : marked) {
      // The mark has outlived Release, Create, OnCreate and OnBorn, so the next actor would meet
      // it.
      if (TextOf(self, member) == value) left += name + "." + member + " ";
    }
    bench.TakeErrors();
  }
  // Compared as a whole and in the order of the kinds, so a field that no longer stays behind has
  // to be taken off the list too.
  EXPECT_EQ(left,
            "icebullet.m_chargedUp kkbulletlaser.m_Link4 kkbulletlaser.m_Link4_pro puffer.m_directionDegree "
            "thunderbullet.m_curStack citie.m_distance destroy_002.m_nextDefendCiReadyTime rotate_ray.m_laserLength "
            "respawn_head.m_distance respawn_head.m_kDefaultDistance drillboss_morve1.m_horizontalMissileIndex "
            "drillboss_morve1.m_roomCenterX drillboss_morve1.m_roomHalfSizeX drillboss_morve1.m_verticalMissileIndex "
            "drillboss_morve_body.m_horizontalMissileIndex drillboss_morve_body.m_laserLength "
            "drillboss_morve_body.m_roomCenterX drillboss_morve_body.m_roomHalfSizeX "
            "drillboss_morve_body.m_verticalMissileIndex drill_boss_morve.m_horizontalMissileIndex "
            "drill_boss_morve.m_roomCenterX drill_boss_morve.m_roomHalfSizeX drill_boss_morve.m_verticalMissileIndex "
            "destroy_002_morve.m_nextDefendCiReadyTime ");
}

TEST(ScriptKinds, LiveThroughAllTurnsOfAnActor) {
  ScriptBench bench;
  for (auto& [name, kind] : AllScriptKinds()) {
    const Ptr<ActorJsPoolForOneType> pool = ActorJs_Factory::GetPool(name, "");
    ASSERT_TRUE(pool) << "There is no class ActorJs_" << name;
    for (const Ptr<ActorBase>& actor : {Ptr<ActorBase>(bench.hero), Ptr<ActorBase>(bench.foe)}) {
      const Ref<ActorJs_base> script = pool->Create();
      script->Actor = actor;
      // Turns an Error into a failure that names the kind and goes on. A frame runs after the step
      // even then, so that what the step has begun gets its chance to act.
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
        // Once without a hit and once with one, since a function may be called either way.
        script->EventCall(function, "", {});
        script->EventCall(function, "", bench.MakeHit(bench.hero, bench.foe, 50));
        // Set again so that the next function starts with this actor even if the last one changed
        // the field.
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
