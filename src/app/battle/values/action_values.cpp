#include "app/battle/values/action_values.h"

#include "app/battle/action/expression/expression.h"

namespace zarn {

ExpValue ActionLogicExpression::Evaluate() {
  if (!Parsed && !Source.empty()) Parsed = ExpressionCache::GetExpression(Source);
  ExpValue value;
  if (Parsed) Parsed->Eval(value);
  return value;
}

bool ActionLogicCurrentTime::Contains(Fp time) const {
  const Fp due = time < Fp::Point001 ? Fp::Point001 : time;
  return StartTime < due && due <= EndTime;
}

Fp ActionLogicParamFloat::Evaluate() { return UseExpression ? Expression.Evaluate().ToFp() : ConstValue; }

int32_t ActionLogicParamInt::Evaluate() { return UseExpression ? Expression.Evaluate().ToInt() : ConstValue; }

std::string ActionLogicParamString::Evaluate() {
  return UseExpression ? Expression.Evaluate().ToString() : ConstValue;
}

std::string ActionLogicParamFloat::ToString() const {
  return UseExpression ? Expression.Source : ConstValue.ToString();
}

std::string ActionLogicParamInt::ToString() const {
  return UseExpression ? Expression.Source : std::to_string(ConstValue);
}

std::string ActionLogicParamString::ToString() const { return UseExpression ? Expression.Source : ConstValue; }

}  // namespace zarn
