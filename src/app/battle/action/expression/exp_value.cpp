/*
 * Calculates with, compares and converts the values of expressions. The kinds of both operands
 * choose the way: for + and the comparisons a text on either side comes first, then a fixed-point
 * number on either side, and otherwise both count as int32. The remaining arithmetic operators
 * have no case for texts and convert them to numbers. A text that is no number does not stop an
 * evaluation but is replaced by a default.
 */
#include "app/battle/action/expression/exp_value.h"

#include <limits>

#include "app/battle/action/expression/expression.h"
#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/number.h"

namespace zarn {
namespace {

// A text beside a fixed-point number satisfies both this and IsText, so operators that treat texts
// separately must ask IsText first.
bool IsFixed(const ExpValue& a, const ExpValue& b) {
  return a.ValueType == ExpValueType::Fixed || b.ValueType == ExpValueType::Fixed;
}

bool IsText(const ExpValue& a, const ExpValue& b) {
  return a.ValueType == ExpValueType::String || b.ValueType == ExpValueType::String;
}

// Whole numbers wrap around.
template <class F> ExpValue Wrapped(const ExpValue& a, const ExpValue& b, F reckon) {
  // Signed overflow would be undefined, so the sum is formed unsigned and cast back: 2147483647 +
  // 1 gives -2147483648.
  return static_cast<int32_t>(reckon(static_cast<uint32_t>(a.ToInt()), static_cast<uint32_t>(b.ToInt())));
}

// Division by zero gives 0 instead of undefined behaviour. Dividing by -1 is done as an unsigned
// negation because -2147483648 / -1 does not fit in int32; here it gives -2147483648 again. Other
// results are cut towards zero, so -7 / 2 is -3.
int32_t Quotient(int32_t a, int32_t b) {
  if (b == 0) return 0;
  return b == -1 ? static_cast<int32_t>(0u - static_cast<uint32_t>(a)) : a / b;
}

// A zero divisor gives back a, which agrees with Quotient: 7 = 0 * 0 + 7. For -1 the answer is
// known to be 0, and the % it avoids is undefined for -2147483648. The sign follows a, so -7 % 3
// is -1.
int32_t Remainder(int32_t a, int32_t b) {
  if (b == 0) return a;
  return b == -1 ? 0 : a % b;
}

// Texts by their bytes, which is the same everywhere.
template <class F> ExpValue Compare(const ExpValue& a, const ExpValue& b, F holds) {
  // compare gives a number below, at or above zero, which is then held against 0. One text is
  // enough to get here: the number 10 is less than the text "9", because '1' comes before '9'.
  if (IsText(a, b)) return holds(a.ToString().compare(b.ToString()), 0) ? 1 : 0;
  if (IsFixed(a, b)) return holds(a.ToFp(), b.ToFp()) ? 1 : 0;
  return holds(a.ToInt(), b.ToInt()) ? 1 : 0;
}

}  // namespace

int32_t ExpValue::ToInt() const {
  switch (ValueType) {
    case ExpValueType::Int: return IntV;
    case ExpValueType::Fixed: return static_cast<int32_t>(FixedV);
    // Falls back to 0 without a message, whereas ToFp logs a text it cannot convert.
    case ExpValueType::String: return ParseInt(StringV).value_or(0);
  }
  return 0;
}

Fp ExpValue::ToFp() const {
  if (ValueType == ExpValueType::Fixed) return FixedV;
  if (ValueType == ExpValueType::Int) return IntV;
  // Caught here and not left to Expression::Eval, which would give up the whole evaluation; this
  // way the remaining parts are still reckoned.
  try {
    return Fp::Convert(StringV);
  } catch (const Error& error) {
    ExpressionLogger::Error(Format("ExpValue string to Fp error:{0}, string value is {1}, which cannot be converted to Fp.",
                                   error.what(), StringV));
    return {};
  }
}

// Differs from the C++ rule for numbers: -1 is false. The text "0" is true.
bool ExpValue::ToBool() const {
  switch (ValueType) {
    case ExpValueType::Int: return IntV > 0;
    case ExpValueType::Fixed: return FixedV > Fp::Zero;
    case ExpValueType::String: return true;
  }
  return true;
}

std::string ExpValue::ToString() const {
  switch (ValueType) {
    case ExpValueType::Int: return std::to_string(IntV);
    case ExpValueType::Fixed: return FixedV.ToString();
    case ExpValueType::String: return StringV;
  }
  return {};
}

// A text on either side joins instead of adding: 1 and "2" give "12".
ExpValue operator+(const ExpValue& a, const ExpValue& b) {
  if (IsText(a, b)) return a.ToString() + b.ToString();
  if (IsFixed(a, b)) return a.ToFp() + b.ToFp();
  return Wrapped(a, b, std::plus());
}

// Texts are read as numbers here, so "7" minus 2 gives 5.
ExpValue operator-(const ExpValue& a, const ExpValue& b) {
  if (IsFixed(a, b)) return a.ToFp() - b.ToFp();
  return Wrapped(a, b, std::minus());
}

ExpValue operator*(const ExpValue& a, const ExpValue& b) {
  if (IsFixed(a, b)) return a.ToFp() * b.ToFp();
  return Wrapped(a, b, std::multiplies());
}

// 7 / 2 gives 3 for whole numbers, but 3.5 as soon as one side is fixed-point.
ExpValue operator/(const ExpValue& a, const ExpValue& b) {
  if (IsFixed(a, b)) return a.ToFp() / b.ToFp();
  return Quotient(a.ToInt(), b.ToInt());
}

ExpValue operator%(const ExpValue& a, const ExpValue& b) {
  if (IsFixed(a, b)) return a.ToFp() % b.ToFp();
  return Remainder(a.ToInt(), b.ToInt());
}

ExpValue operator-(const ExpValue& a) {
  if (a.ValueType == ExpValueType::Fixed) return -a.FixedV;
  // Unsigned, as negating -2147483648 would overflow; it stays the same.
  return static_cast<int32_t>(0u - static_cast<uint32_t>(a.IntV));
}

// std::greater() and its relatives take their operand types at the call, so one object serves the
// text, fixed-point and whole-number branches of Compare.
ExpValue ExpValue::Greater(const ExpValue& a, const ExpValue& b) { return Compare(a, b, std::greater()); }
ExpValue ExpValue::GreaterEqual(const ExpValue& a, const ExpValue& b) { return Compare(a, b, std::greater_equal()); }
ExpValue ExpValue::Less(const ExpValue& a, const ExpValue& b) { return Compare(a, b, std::less()); }
ExpValue ExpValue::LessEqual(const ExpValue& a, const ExpValue& b) { return Compare(a, b, std::less_equal()); }
ExpValue ExpValue::Equal(const ExpValue& a, const ExpValue& b) { return Compare(a, b, std::equal_to()); }
ExpValue ExpValue::NotEqual(const ExpValue& a, const ExpValue& b) { return Compare(a, b, std::not_equal_to()); }

}  // namespace zarn
