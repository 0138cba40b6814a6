#include "app/battle/values/action_values.h"

#include "app/battle/action/expression/expression.h"

namespace zarn {
namespace {

ExpValue Evaluate(ActionLogicExpression& expression) {
  if (!expression.Parsed && !expression.Source.empty()) {
    expression.Parsed = ExpressionCache::GetExpression(expression.Source);
  }
  ExpValue value;
  if (expression.Parsed) expression.Parsed->Eval(value);
  return value;
}

}  // namespace

bool ActionLogicCurrentTime::Contains(Fp time) const {
  const Fp due = time < Fp::Point001 ? Fp::Point001 : time;
  return StartTime < due && due <= EndTime;
}

Fp ActionLogicParamFloat::Evaluate() { return UseExpression ? zarn::Evaluate(Expression).ToFp() : ConstValue; }

int32_t ActionLogicParamInt::Evaluate() { return UseExpression ? zarn::Evaluate(Expression).ToInt() : ConstValue; }

std::string ActionLogicParamString::Evaluate() {
  return UseExpression ? zarn::Evaluate(Expression).ToString() : ConstValue;
}

std::string ActionLogicParamFloat::ToString() const {
  return UseExpression ? Expression.Source : ConstValue.ToString();
}

std::string ActionLogicParamInt::ToString() const {
  return UseExpression ? Expression.Source : std::to_string(ConstValue);
}

std::string ActionLogicParamString::ToString() const { return UseExpression ? Expression.Source : ConstValue; }

}  // namespace zarn
