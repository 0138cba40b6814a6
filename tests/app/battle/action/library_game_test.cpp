/*
 * Checks what expressions written as text evaluate to, both for an actor that is currently acting
 * and with no actor at all. Each result is compared as its type and its text together, so an Int 0
 * and a Fixed 0 count as different. Longer cases play an action and read the result from where the
 * actor ends up, or reseed the battle's random numbers to make chance repeatable.
 */
#include "app/battle/action/expression/expression.h"
#include "app/battle/action/performer.h"
#include "app/battle/core/battle_utils.h"

namespace zarn {
namespace {

class GameExpressionTest : public ActionTest {
 protected:
  std::string Evaluate(const std::string& text) {
    // Indexed by the number of the value's type, so the order here must follow that enum: 0 Int, 1
    // String, 2 Fixed.
    static const char* kinds[] = {"Int ", "String ", "Fixed "};
    ActionLogicExpression expression{.Source = text};
    const ExpValue value = expression.Evaluate();
    return kinds[static_cast<int>(value.ValueType)] + value.ToString();
  }

  Performer caster{""};
  Performer actor{R"({Name: "a", TotalDuration: 1, ValueCurve: [{Key: "rise", Curve: {keys: [[0, 1], [1, 1]]}}]})"};
};

TEST_F(GameExpressionTest, KnowsTheCurrentActor) {
  actor.SetPositionFp({3, 1});
  caster.SetPositionFp({3, 5});
  caster.Faction = 2;
  actor.SetCaster(&caster);
  actor.TargetMgr->SetTarget(&caster);
  actor.SetDirFp(-1);
  actor.Push(1);
  actor.TagMgr->SetTag("wet");
  // The same name goes into both holders with different values; Param("own") gives 7, so this
  // holder is asked before ExtParams.
  actor.FpValueHolder->Set("own", 7);
  actor.ExtParams->Set("number", 12);
  actor.ExtParams->Set("text", "1.5");
  actor.ExtParams->Set("own", 1);
  actor.ActionCountDown->SetCountDown("again", 2);
  actor.Start("a");
  actor.Attr->SetHP(50);

  const struct {
    const char *text, *value, *withoutActor;
  } cases[] = {
      {"GX + GY", "Fixed 4", "Fixed 0"},
      {"Dir", "Fixed -1", "Fixed 0"},
      {"HPR()", "Fixed 0.5", "Int 0"},
      {"HasTag(\"wet\")", "Int 1", "Int 0"},
      {"Param(\"own\")", "Fixed 7", "Int 0"},
      {"Param(\"number\")", "Int 12", "Int 0"},
      {"ParamV(\"text\")", "Fixed 1.5", "Int 0"},
      {"Param(\"none\")", "Int 0", "Int 0"},
      {"CountDown(\"again\")", "Fixed 2", "Int 0"},
      {"Curve(\"rise\", 0.5)", "Fixed 1", "Fixed 0"},
      {"Curve(\"none\", 0.5, 3)", "Fixed 3", "Fixed 3"},
      {"HasTarget", "Int 1", "Int 0"},
      {"TargetDist()", "Fixed 4", "Int 0"},
      {"TargetDistOrDefault(9)", "Fixed 4", "Fixed 9"},
      {"TargetY()", "Fixed 4", "Int 0"},
      {"CasterY()", "Fixed 1", "Int 0"},
      {"CasterAction()", "String stand", "Int 0"},
      {"InpDirX", "Fixed 1", "Int 0"},
      {"InpPress(\"jump\")", "Int 0", "Int 0"},
      {"BuffStr(\"burn\")", "Int 0", "Int 0"},
      {"TriggerLv(1001)", "Int 0", "Int 0"},
      {"Index", "Int 0", "Int 0"},
      {"MoveBoundX", "Int 0", "Int 0"},
      {"BattleMode", "Int 0", "Int 0"},
      {"StageIndex", "Int 0", "Int 0"},
  };
  for (const auto& c : cases) {
    {
      // The inner block ends the scope, so the second evaluation of the same text runs without an
      // actor.
      const ActionContextScope context(&actor);
      EXPECT_EQ(Evaluate(c.text), c.value) << c.text;
    }
    EXPECT_EQ(Evaluate(c.text), c.withoutActor) << c.text;
  }
}

TEST_F(GameExpressionTest, RepeatedCallsKnowTheirNumber) {
  // Calls at 0, 0.3 and 0.6 have the numbers 0, 1 and 2. The motion at 0.65 therefore reads Index
  // as 2 and moves the actor by 2 * 2 = 4 from x = 0.
  Performer repeater(R"({Name: "a", TotalDuration: 1, ScriptCalls: [{TimeConfig: {Start: 0, End: 1, Interval: 0.3},
    ConditionGroup: {Conditions: []}, Call: {Function: "tick"}}],
    AddMotions: [{Time: 0.65, Motion: {MotionType: "Immediate", DeltaX: {expr: "Index * 2"}}}]})");
  repeater.Start("a");
  repeater.Run(Fp(8) / 10);
  EXPECT_NEAR(static_cast<double>(repeater.PositionFp().x), 4, 0.01);
}

TEST_F(GameExpressionTest, ChanceIsDrawnFromTheBattle) {
  BattleUtils::InitBattleRandom(5);
  const std::string first = Evaluate("Random()");
  EXPECT_NE(Evaluate("Random()"), first);
  BattleUtils::InitBattleRandom(5);
  EXPECT_EQ(Evaluate("Random()"), first);
  // Without chance the lower bound comes out: 2 for 2 to 5, -3 for a centre of 3. The switch is
  // shared by the whole process, so it has to be turned on again at the end.
  BattleUtils::USE_RANDOM = false;
  EXPECT_EQ(Evaluate("Random(2, 5)"), "Fixed 2");
  EXPECT_EQ(Evaluate("RandomCenter(3)"), "Fixed -3");
  EXPECT_EQ(Evaluate("RandomCenter2()"), "Fixed -1");
  BattleUtils::USE_RANDOM = true;
}

}  // namespace
}  // namespace zarn
