/*
 * Runs each listed expression once at start and keeps its value or its error as text; the colour
 * compares that text with the expected one, as numbers where the expected text is a number.
 */
#include "app/battle/action/expression/expression_test.h"

#include <cmath>

#include "app/battle/action/expression/expression.h"
#include "engine/core/number.h"

namespace zarn {

void TestPair::Recalc(bool optimize) {
  Expression expression;
  if (expression.Parse(Exp, optimize)) {
    ExpValue value;
    expression.Eval(value);
    Result = value.ToString();
  }
  // Comes after the evaluation, so an error raised there replaces the value just written.
  if (!expression.Error.empty()) Result = expression.Error;
}

Color TestPair::ResultColor() const {
  static constexpr float Tolerance = 0.00001f;
  const std::optional<float> expected = ParseNumber<float>(ExpectedResult);
  const bool isAsExpected =
      expected ? std::abs(ParseNumber<float>(Result).value_or(0) - *expected) <= Tolerance : Result == ExpectedResult;
  return isAsExpected ? Color::White() : Color(1, 0, 0);
}

void ExpressionTest::Start() {
  for (TestPair& test : Tests) test.Recalc(Optimize);
}

}  // namespace zarn
