/*
 * Checks small value types on their own, without an actor: a keyed holder, the levels of action
 * points, and pairs of an expression with its expected text.
 */
#include <gtest/gtest.h>

#include <limits>

#include "app/battle/action/action_point_setting.h"
#include "app/battle/action/expression/expression_test.h"
#include "app/battle/action/value_holders.h"

namespace zarn {
namespace {

TEST(ActionValuesTest, HoldersKeepTheOrderOfTheirKeys) {
  ActionFpValueHolder holder;
  holder.Set("b", 1);
  holder.Set("a", 2);
  // Setting a known key again replaces its value in place: b stays first and the count stays 2.
  holder.Set("b", 3);
  EXPECT_EQ(holder.ToString(), "[b]=3[a]=2");
  EXPECT_EQ(holder.Count(), 2);
  EXPECT_EQ(holder.Get("none", 7), 7);
  EXPECT_THROW(holder[2], IndexError);
}

TEST(ActionValuesTest, LevelsOfActionPoints) {
  ActionPointCalculationSetting setting;
  EXPECT_EQ(setting.GetActionPointDecreasePerSecondForLevel(0), 0);
  // A level reaches from its threshold to the next: 100 - 0 = 100, then 250 - 100 = 150. The last
  // has no end, hence the largest float. Costs clamp the level to their list, so 5 reads the last
  // entry and -1 the first.
  setting.actionPointLevelThresholds = {0, 100, 250};
  setting.actionPointCostPerLevelPerSecond = {5, 10};
  EXPECT_EQ(setting.GetActionPointLengthForLevel(0), 100);
  EXPECT_EQ(setting.GetActionPointLengthForLevel(1), 150);
  EXPECT_EQ(setting.GetActionPointLengthForLevel(2), std::numeric_limits<float>::max());
  EXPECT_EQ(setting.GetActionPointNormalizedProgress(50, 0), 0.5f);
  EXPECT_EQ(setting.GetActionPointDecreasePerSecondForLevel(5), 10);
  EXPECT_EQ(setting.GetActionPointDecreasePerSecondForLevel(-1), 5);
}

TEST(ActionValuesTest, AuthorsTryExpressions) {
  const struct {
    const char *expression, *expected;
    bool isRight;
  } cases[] = {{"SinA(30)", "0.5", true}, {"1 + 1", "3", false}, {"IntToStr(7)", "7", true}, {"\"a\"", "a", true}};
  for (const auto& c : cases) {
    TestPair pair{.Exp = c.expression, .ExpectedResult = c.expected};
    pair.Recalc(true);
    // Green is 1 for a match and 0 otherwise.
    EXPECT_EQ(pair.ResultColor().g, c.isRight ? 1 : 0) << c.expression << ": " << pair.Result;
  }
}

}  // namespace
}  // namespace zarn
