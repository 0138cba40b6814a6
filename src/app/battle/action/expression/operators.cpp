/*
 * Holds what the operators do and the table of their kinds, symbols and priorities, from which the
 * parser builds its tree. Operands arrive already evaluated, so &&, || and ? choose between
 * finished values and spare no evaluation.
 */
#include "app/battle/action/expression/operators.h"

#include "engine/core/access.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

void CheckTwo(const ExpArguments& operands, const char* routine) {
  if (operands.size() != 2) throw ArgumentError(Format("{0} has {1} params", routine, operands.size()));
}

// The value is an expression over a and b, which the macro binds to the left and right operand.
// The function's own name goes into the message when the count is wrong.
#define OF_TWO(Name, value) \
  void Name(const ExpArguments& operands, ExpValue& result) { \
    CheckTwo(operands, #Name); \
    const ExpValue &a = operands[0], &b = operands[1]; \
    result = value; \
  }
OF_TWO(AddOP, a + b)
OF_TWO(SubOP, a - b)
OF_TWO(MulOP, a* b)
OF_TWO(DivOP, a / b)
OF_TWO(RemainOP, a % b)
OF_TWO(PowOP, MathFp::pow(a.ToFp(), b.ToFp()))
OF_TWO(GrOP, ExpValue::Greater(a, b))
OF_TWO(GrEqOP, ExpValue::GreaterEqual(a, b))
OF_TWO(LeOP, ExpValue::Less(a, b))
OF_TWO(LeEqOP, ExpValue::LessEqual(a, b))
OF_TWO(EqOP, ExpValue::Equal(a, b))
OF_TWO(NoEqOP, ExpValue::NotEqual(a, b))
OF_TWO(LogicAndOP, a.ToBool() && b.ToBool() ? 1 : 0)
OF_TWO(LogicOrOP, a.ToBool() || b.ToBool() ? 1 : 0)
#undef OF_TWO

void NegativeOP(const ExpArguments& operands, ExpValue& result) {
  const ExpValue& operand = At(operands, 0);
  // A text has no negative, so it gives 0 before the minus of ExpValue is reached.
  result = operand.ValueType == ExpValueType::String ? ExpValue(0) : -operand;
}

void LogicNotOP(const ExpArguments& operands, ExpValue& result) { result = At(operands, 0).ToBool() ? 0 : 1; }

void TriSelector(const ExpArguments& operands, ExpValue& result) {
  // Relies on the order in which the parser stores the parts: condition, value if true, value if
  // false.
  result = At(operands, 0).ToBool() ? At(operands, 1) : At(operands, 2);
}

LibNodeFuncDesc Operator(LibFuncType type, std::string symbol, int32_t priority, LibNodeFuncDesc::LibFunc function) {
  return {.FuncType = type, .Name = std::move(symbol), .Func = function, .Prior = priority, .IsDefinitiveFunc = true};
}

}  // namespace

std::span<const LibNodeFuncDesc> ExpressionOperators() {
  using enum LibFuncType;
  // Equal priorities group from the left, also across && and ||: a || b && c is (a || b) && c. The
  // colon has no function because it only marks where the second choice of ? starts; it binds
  // tighter than ? so that the parser splits at ? first.
  static const LibNodeFuncDesc operators[] = {
      Operator(OP2, "+", 4, &AddOP),       Operator(OP2, "-", 4, &SubOP),       Operator(OP2, "*", 5, &MulOP),
      Operator(OP2, "/", 5, &DivOP),       Operator(OP2, "%", 5, &RemainOP),    Operator(OP2, "^", 5, &PowOP),
      Operator(OP2, ">", 3, &GrOP),        Operator(OP2, ">=", 3, &GrEqOP),     Operator(OP2, "<", 3, &LeOP),
      Operator(OP2, "<=", 3, &LeEqOP),     Operator(OP2, "==", 3, &EqOP),       Operator(OP2, "!=", 3, &NoEqOP),
      Operator(OP2, "&&", 2, &LogicAndOP), Operator(OP2, "||", 2, &LogicOrOP),  Operator(OP1, "-", 6, &NegativeOP),
      Operator(OP1, "!", 6, &LogicNotOP),  Operator(OP3, "?", 0, &TriSelector), Operator(OP3, ":", 1, nullptr),
  };
  return operators;
}

}  // namespace zarn
