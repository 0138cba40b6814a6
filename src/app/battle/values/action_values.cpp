/*
 * Reads action parameters from JSON and evaluates them as constants or expressions. ReadJson
 * recognizes the form and sets UseExpression, which alone decides later what Evaluate and ToString
 * use. Time checks and traced copies of freeze data stand beside them.
 */
#include "app/battle/values/action_values.h"

#include "app/battle/action/expression/expression.h"
#include "engine/core/converters.h"
#include "engine/core/data_reader.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

namespace {

// Accepts a bare constant, an object with "expr", or an object with all fields. In the full form
// the constant is read even when the expression is in use; with "expr" ConstValue keeps its
// earlier value.
template <class Parameter> void Read(Parameter& parameter, const Json& data) {
  const bool isExpression = data.IsObject() && data.Has("expr");
  const bool isWhole = data.IsObject() && data.Has("UseExpression");  // with all its fields
  parameter.UseExpression = isExpression || (isWhole && data["UseExpression"].ToBool());
  if (isExpression) parameter.Expression = {.Source = data["expr"].ToText()};
  if (isWhole) parameter.Expression = {.Source = data["Expression"]["Source"].ToText()};
  if (isExpression) return;
  const Json& constant = isWhole ? data["ConstValue"] : data;
  DataReader reader({});
  reader.ReadValue(valueType<decltype(parameter.ConstValue)>, &parameter.ConstValue, constant);
  // The reader collects its problems, so the first is raised here against the constant it
  // concerns.
  if (!reader.Problems().empty()) constant.Fail(reader.Problems()[0].text);
}

}  // namespace

void ActionLogicParamFloat::ReadJson(const Json& data) { Read(*this, data); }
void ActionLogicParamInt::ReadJson(const Json& data) { Read(*this, data); }
void ActionLogicParamString::ReadJson(const Json& data) { Read(*this, data); }

ExpValue ActionLogicExpression::Evaluate() {
  if (!Parsed && !Source.empty()) Parsed = ExpressionCache::GetExpression(Source);
  // With an empty source nothing is evaluated and this default value is the result.
  ExpValue value;
  if (Parsed) Parsed->Eval(value);
  return value;
}

bool ActionLogicCurrentTime::Contains(Fp time) const {
  // The start is excluded and the end included, so of two adjoining spans just one claims their
  // border: 0.5 belongs to 0 to 0.5, not to 0.5 to 1. Without the raised minimum, time 0 would
  // miss a span that starts at 0.
  const Fp due = time < Fp::Point001 ? Fp::Point001 : time;
  return StartTime < due && due <= EndTime;
}

Fp ActionLogicParamFloat::Evaluate() { return UseExpression ? Expression.Evaluate().ToFp() : ConstValue; }

int32_t ActionLogicParamInt::Evaluate() { return UseExpression ? Expression.Evaluate().ToInt() : ConstValue; }

std::string ActionLogicParamString::Evaluate() { return UseExpression ? Expression.Evaluate().ToString() : ConstValue; }

// Shows the expression's text instead of its result, so no current actor is needed.
std::string ActionLogicParamFloat::ToString() const { return UseExpression ? Expression.Source : ConstValue.ToString(); }

std::string ActionLogicParamInt::ToString() const { return UseExpression ? Expression.Source : std::to_string(ConstValue); }

std::string ActionLogicParamString::ToString() const { return UseExpression ? Expression.Source : ConstValue; }

void FreezeData_N::CopyFrom(const FreezeData_N& other) {
  FSP_TRACK(2573, other.FreezeVictimGround, other.FreezeVictimGroundMotion, other.FreezeVictimFlying,
            other.FreezeVictimFlyingMotion, other.FreezeAttacker, other.FreezeAttackerMotion);
  *this = other;
}

void FreezeData_N::Reset() {
  FSP_TRACK(2572);
  *this = {};
}

}  // namespace zarn
