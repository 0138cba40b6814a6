#include "app/battle/values/action_values.h"

#include "app/battle/not_built.h"

namespace zarn {

bool ActionLogicCurrentTime::Contains(Fp time) const {
  const Fp due = time < Fp::Point001 ? Fp::Point001 : time;
  return StartTime < due && due <= EndTime;
}

Fp ActionLogicParamFloat::Evaluate() {
  if (UseExpression) NOT_BUILT("ActionLogicParamFloat.Evaluate");
  return ConstValue;
}

int32_t ActionLogicParamInt::Evaluate() {
  if (UseExpression) NOT_BUILT("ActionLogicParamInt.Evaluate");
  return ConstValue;
}

std::string ActionLogicParamString::Evaluate() {
  if (UseExpression) NOT_BUILT("ActionLogicParamString.Evaluate");
  return ConstValue;
}

std::string ActionLogicParamFloat::ToString() const { return UseExpression ? Expression.Source : ConstValue.ToString(); }

std::string ActionLogicParamInt::ToString() const {
  return UseExpression ? Expression.Source : std::to_string(ConstValue);
}

std::string ActionLogicParamString::ToString() const { return UseExpression ? Expression.Source : ConstValue; }

}  // namespace zarn
