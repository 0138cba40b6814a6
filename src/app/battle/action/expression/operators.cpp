#include "app/battle/action/expression/operators.h"

#include "engine/core/access.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

using Binary = ExpValue (*)(const ExpValue& a, const ExpValue& b);

ExpValue Power(const ExpValue& a, const ExpValue& b) { return MathFp::pow(a.ToFp(), b.ToFp()); }
ExpValue And(const ExpValue& a, const ExpValue& b) { return a.ToBool() && b.ToBool() ? 1 : 0; }
ExpValue Or(const ExpValue& a, const ExpValue& b) { return a.ToBool() || b.ToBool() ? 1 : 0; }
ExpValue Add(const ExpValue& a, const ExpValue& b) { return a + b; }
ExpValue Subtract(const ExpValue& a, const ExpValue& b) { return a - b; }
ExpValue Multiply(const ExpValue& a, const ExpValue& b) { return a * b; }
ExpValue Divide(const ExpValue& a, const ExpValue& b) { return a / b; }
ExpValue Remain(const ExpValue& a, const ExpValue& b) { return a % b; }

template <Binary reckon> void Apply(const ExpArguments& operands, ExpValue& result) {
  if (operands.size() != 2) throw ArgumentError(Format("An operator has {0} params", operands.size()));
  result = reckon(operands[0], operands[1]);
}

void Negate(const ExpArguments& operands, ExpValue& result) {
  const ExpValue& operand = At(operands, 0);
  result = operand.ValueType == ExpValueType::String ? ExpValue(0) : -operand;
}

void Not(const ExpArguments& operands, ExpValue& result) { result = At(operands, 0).ToBool() ? 0 : 1; }

void Choose(const ExpArguments& operands, ExpValue& result) {
  result = At(operands, 0).ToBool() ? At(operands, 1) : At(operands, 2);
}

LibNodeFuncDesc Operator(LibFuncType type, std::string symbol, int32_t priority, LibNodeFuncDesc::LibFunc function) {
  return {.FuncType = type, .Name = std::move(symbol), .Func = function, .Prior = priority, .IsDefinitiveFunc = true};
}

}  // namespace

std::span<const LibNodeFuncDesc> ExpressionOperators() {
  using enum LibFuncType;
  static const LibNodeFuncDesc operators[] = {
      Operator(OP2, "+", 4, &Apply<Add>),
      Operator(OP2, "-", 4, &Apply<Subtract>),
      Operator(OP2, "*", 5, &Apply<Multiply>),
      Operator(OP2, "/", 5, &Apply<Divide>),
      Operator(OP2, "%", 5, &Apply<Remain>),
      Operator(OP2, "^", 5, &Apply<Power>),
      Operator(OP2, ">", 3, &Apply<ExpValue::Greater>),
      Operator(OP2, ">=", 3, &Apply<ExpValue::GreaterEqual>),
      Operator(OP2, "<", 3, &Apply<ExpValue::Less>),
      Operator(OP2, "<=", 3, &Apply<ExpValue::LessEqual>),
      Operator(OP2, "==", 3, &Apply<ExpValue::Equal>),
      Operator(OP2, "!=", 3, &Apply<ExpValue::NotEqual>),
      Operator(OP2, "&&", 2, &Apply<And>),
      Operator(OP2, "||", 2, &Apply<Or>),
      Operator(OP1, "-", 6, &Negate),
      Operator(OP1, "!", 6, &Not),
      Operator(OP3, "?", 0, &Choose),
      Operator(OP3, ":", 1, nullptr),
  };
  return operators;
}

}  // namespace zarn
