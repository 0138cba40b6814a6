/*
 * Checks the small language used for calculated values in action data: results, error texts, the
 * folding of constants and the parameters that hold an expression. Evaluate turns the result with
 * its kind, or else the error, into one string, so that tables can list both alike. The fixture
 * resets the shared cache and collects what the logger reports in `reports`.
 */
#include "app/battle/action/expression/expression.h"

#include <gtest/gtest.h>

#include "app/battle/values/action_values.h"

namespace zarn {
namespace {

class ExpressionTest : public testing::Test {
 protected:
  ExpressionTest() {
    ExpressionCache::ReInit();
    ExpressionLogger::ErrorCallBack = [this](const std::string& message) { reports.push_back(message); };
  }

  // The value with its kind, or the error.
  std::string Evaluate(const std::string& text, bool optimize = true) {
    Expression expression;
    if (!expression.Parse(text, optimize)) return expression.Error;
    ExpValue value;
    expression.Eval(value);
    if (!expression.Error.empty()) return expression.Error;
    // Indexed by the number of the value's kind, so the order must follow that enumeration.
    static const char* kinds[] = {"Int ", "String ", "Fixed "};
    return kinds[static_cast<int>(value.ValueType)] + value.ToString();
  }

  std::vector<std::string> reports;
};

TEST_F(ExpressionTest, Values) {
  // Several results differ from C++. A nested `?:` groups from the left: (1 ? 0 : 1) ? 5 : 6 is 0
  // ? 5 : 6, hence 6. `!-1` is 1, so a negative number counts as false. `^` is a power and gives a
  // Fixed even for two Ints. Division by zero gives 0, while the remainder by zero returns the
  // left side.
  const struct {
    const char *text, *value;
  } cases[] = {
      {"", "Int 0"},
      {"1 + 2 * 3", "Int 7"},
      {"(1 + 2) * 3", "Int 9"},
      {"8 - 3 - 2", "Int 3"},
      {"16 / 4 / 2", "Int 2"},
      {"7 / 2", "Int 3"},
      {"-7 % 2", "Int -1"},
      {"5 / 0", "Int 0"},
      {"5 % 0", "Int 5"},
      {"7.0 / 2", "Fixed 3.5"},
      {"2 ^ 3", "Fixed 8"},
      {"5.", "Fixed 5"},
      {"2 * -3", "Int -6"},
      {"-(2 + 3)", "Int -5"},
      {"2147483647 + 1", "Int -2147483648"},
      {"1 ? 0 : 1 ? 5 : 6", "Int 6"},
      {"1 < 2 && 3 > 2", "Int 1"},
      {"!-1", "Int 1"},
      {"- -3 - -1", "Int 4"},
      {"1 + 2 ; 9", "Int 3"},
      {"\"a\" + 1", "String a1"},
      {"\"(\" + 1", "String (1"},
      {"\"b\" > \"a\"", "Int 1"},
      {"\"1.5\" * 2.0", "Fixed 3"},
      {"Max(1, 2,)", "Int 2"},
      {"Min(3, 1.5)", "Fixed 1.5"},
      {"Clamp(1, 5, 3)", "Fixed 5"},
      {"Clamp(1, 2)", "Int 0"},
      {"Lerp(0, 10, 2)", "Fixed 10"},
      {"Round(2.5)", "Fixed 2"},
      {"Pi() == Pi", "Int 1"},
  };
  for (const auto& [text, value] : cases) {
    EXPECT_EQ(Evaluate(text), value) << text;
    // Folding constants must not change a value, so both ways have to agree.
    EXPECT_EQ(Evaluate(text, false), value) << text << ", not optimised";
  }
  EXPECT_TRUE(reports.empty());
}

TEST_F(ExpressionTest, TheFirstOneKnowsItsFunctions) {
  // As if nothing had been parsed yet: the parser has to register the functions itself.
  ExpressionCache::Inited = false;
  EXPECT_EQ(Evaluate("Max(1, 2)"), "Int 2");
}

TEST_F(ExpressionTest, FaultsAreReportedWithTheirPlace) {
  // Places count from 0, so the comma in `Max(,1)` is at 4.
  const struct {
    const char *text, *error;
  } cases[] = {
      {"Max(,1)", "Unexpected comma at 4"},
      {"a = 1", "Unknown token = at 2"},
      {"2 !3", "Unknown token \"!\" at 2 "},
      {"Abs", "Unknown value \"Abs\" at 0"},
      {"Foo(1)", "Unknown function \"Foo\" at 0"},
      {"(1 + 2", "Cant close brancket at 0"},
      {"1 2", "Unknown form of expression: 12 at 0"},
      {"1 : 2", "Unknown form of expression: 1:2 at 0"},
      {"1 ? 2", "Opr not match at 2"},
      {"*3", "Unknown form of expression:  at 0"},
      {"3000000000", "Invalid format 3000000000 at 0"},
      {"\"abc", "Quote mark not closed, starts at 0 "},
      {"\"\xC3\xA9\" # + x", "String \xC3\xA9"},
  };
  for (const auto& [text, error] : cases) EXPECT_EQ(Evaluate(text), error) << text;
  // The last row is no fault: what follows `#` is ignored, so the unknown `x` goes unreported.
  EXPECT_EQ(reports.size(), std::size(cases) - 1);
}

TEST_F(ExpressionTest, OnlyWhatNeverChangesIsReckonedOut) {
  Expression expression;
  // Multiplying by 0 doesn't remove Random, while 2 + 3 is folded into 5.
  ASSERT_TRUE(expression.Parse("Random() * 0 + (2 + 3)", true));
  EXPECT_EQ(expression.ToString(), "[+]([*]([Random](), 0), 5)");
}

TEST_F(ExpressionTest, AFaultyTextIsKeptAndCountsAsZero) {
  ActionLogicParamFloat parameter;
  parameter.UseExpression = true;
  parameter.Expression.Source = "1 +* 2 (";
  EXPECT_EQ(parameter.Evaluate(), Fp::Zero);
  // The second call gives zero again without parsing anew, which is why there is one report and
  // not two.
  EXPECT_EQ(parameter.Evaluate(), Fp::Zero);
  EXPECT_EQ(reports.size(), 1u);

  ActionLogicParamString name;
  name.UseExpression = true;
  name.Expression.Source = "\"atk\" + (1 + 0.5)";
  EXPECT_EQ(name.Evaluate(), "atk1.5");
}

}  // namespace
}  // namespace zarn
