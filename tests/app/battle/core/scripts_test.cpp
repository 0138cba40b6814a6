/*
 * Checks how actor scripts read their parameters, find the function for an event and count kills
 * from behind. An event names a function and carries a parameter text; the text is compiled to
 * JSON, and the script's own map is searched before the map shared by all scripts. That shared map
 * outlives a test, so entries put into it have to be taken out again.
 */
#include "app/battle/bench.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/scripts/actor_js_base.h"

namespace zarn {
namespace {

using testing::HasSubstr;

// Decimals are put in quotes before parsing, so they arrive as text with their digits and not as
// rounded binary numbers. Whole numbers stay numbers.
TEST(ScriptParameters, KeepTheDigitsOfDecimals) {
  const struct {
    std::string text, wrapped;
  } cases[] = {
      {"", ""},
      {"id:123,x:1.5", R"(id:123,x:"1.5")"},
      {"x:-0.25", R"(x:"-0.25")"},
      {R"(x:"1.5",y:"12.5")", R"(x:"1.5",y:"12.5")"},
      {R"(x:"12.55")", R"(x:"1"2.5"5")"},
      {"x:'a1.5'", R"(x:'a"1.5"')"},
      {"v:1.5e3", R"(v:"1.5"e3)"},
  };
  for (const auto& [text, wrapped] : cases) EXPECT_EQ(ActorJs_base::WrapFloatsInQuotes(text), wrapped);

  Bench log;
  EXPECT_TRUE(ActorJs_base::CompileParams("").Members().empty());
  const Json params = ActorJs_base::CompileParams("id:123,x:1.5");
  EXPECT_TRUE(params["id"].IsInteger());
  EXPECT_TRUE(params["x"].IsText());
  // The wrapped forms of these two texts can't be parsed. The values still come out as written,
  // 12.55 and 1500, and an error is logged.
  EXPECT_EQ(ActorJs_base::CompileParams(R"(x:"12.55")")["x"].ToText(), "12.55");
  EXPECT_EQ(ActorJs_base::CompileParams("v:1.5e3")["v"].ToDouble(), 1500);
  EXPECT_NE(log.TakeErrors(), "");
  EXPECT_THROW(ActorJs_base::CompileParams("}{"), JsonError);
  log.TakeErrors();
}

class Script : public ActorJs_base {
 public:
  // The map is static because the caller gets a pointer to it, which has to stay valid after the
  // call.
  const ActorFuncMap* GetSpecFuncMap() override {
    static const ActorFuncMap own{{"Shared", [](ActorJs_base& self, const Json& params, const Any&) {
                                     self.DataMap["own"] = params["n"].ToInt();
                                     return false;
                                   }}};
    return &own;
  }
};

TEST(ActorScripts, RunTheirOwnFunctionsFirst) {
  Bench log;
  // The shared function returns true and the script's own one false, so the return value tells
  // which of them ran.
  ActorFuncsJs::AllFuncs()["Shared"] = [](ActorJs_base&, const Json&, const Any&) { return true; };
  ActorFuncsJs::AllFuncs()["Broken"] = [](ActorJs_base&, const Json&, const Any&) -> bool { throw Error("no good"); };
  Script script;
  // Before OnCreate the script's own map isn't in use yet, so the shared function answers.
  EXPECT_TRUE(script.EventCall("Shared", "n:5", {}));
  script.OnCreate();
  EXPECT_FALSE(script.EventCall("Shared", "n:5", {}));
  EXPECT_EQ(script.DataMap.at("own").ToInt(), 5);
  // An exception doesn't leave EventCall: it is logged with the function's name, and the call
  // returns true.
  EXPECT_TRUE(script.EventCall("Broken", "", {}));
  EXPECT_THAT(log.TakeErrors(), HasSubstr("Broken"));
  script.OnDestroy();
  EXPECT_TRUE(script.DataMap.empty());
  ActorFuncsJs::AllFuncs().erase("Shared");
  ActorFuncsJs::AllFuncs().erase("Broken");
}

TEST(ActorScripts, CountKillsFromBehind) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(3);
  hero->ExtParams = MakeRef<ParamSet>();
  ActorJs_base script;
  script.Actor = hero;
  // Returns the running total and not the result of one kill. An attack in the direction the
  // victim was facing comes from behind, so (1, -1) adds nothing, while (-1, -1) and (1, 1) add
  // one each.
  const auto kill = [&](Fp attack, Fp face) {
    monster->LastBehitResult = ActorHitResult::New();
    monster->LastBehitResult->AttackFace = attack;
    monster->LastBehitResult->TargetFaceBeforeHit = face;
    script.OnKill(Ptr<Object>(monster));
    return hero->ExtParams->GetI("HitBackKill");
  };
  EXPECT_EQ(kill(1, -1), 0);
  EXPECT_EQ(kill(-1, -1), 1);
  EXPECT_EQ(kill(1, 1), 2);
}

}  // namespace
}  // namespace zarn
