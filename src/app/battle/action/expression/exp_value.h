#pragma once

#include <span>
#include <string>

#include "app/battle/fwd.h"
#include "fixed/fp.h"

namespace zarn {

// What an expression works with: a whole number, a text or a fixed-point number. The operands decide in which
// of them an operator reckons.
class ExpValue {
 public:
  ExpValueType ValueType = ExpValueType::Int;
  int32_t IntV = 0;
  std::string StringV;
  Fp FixedV;

  ExpValue() = default;
  ExpValue(int32_t v) : IntV(v) {}
  ExpValue(Fp v) : ValueType(ExpValueType::Fixed), FixedV(v) {}
  ExpValue(const std::string& v) : ValueType(ExpValueType::String), StringV(v) {}

  // The fields of the other kinds stay as they are.
  void Set(int32_t v) { ValueType = ExpValueType::Int, IntV = v; }
  HIDDEN void Set(Fp v) { ValueType = ExpValueType::Fixed, FixedV = v; }
  HIDDEN void Set(const std::string& v) { ValueType = ExpValueType::String, StringV = v; }
  void CopyFrom(const ExpValue& other) { *this = other; }

  int32_t ToInt() const;
  Fp ToFp() const;
  bool ToBool() const;  // above zero; every text is true
  std::string ToString() const;

  friend ExpValue operator+(const ExpValue& a, const ExpValue& b);
  friend ExpValue operator-(const ExpValue& a, const ExpValue& b);
  friend ExpValue operator*(const ExpValue& a, const ExpValue& b);
  friend ExpValue operator/(const ExpValue& a, const ExpValue& b);
  friend ExpValue operator%(const ExpValue& a, const ExpValue& b);
  friend ExpValue operator-(const ExpValue& a);
  // Comparisons give 1 or 0.
  static ExpValue Greater(const ExpValue& a, const ExpValue& b);
  static ExpValue GreaterEqual(const ExpValue& a, const ExpValue& b);
  static ExpValue Less(const ExpValue& a, const ExpValue& b);
  static ExpValue LessEqual(const ExpValue& a, const ExpValue& b);
  static ExpValue Equal(const ExpValue& a, const ExpValue& b);
  static ExpValue NotEqual(const ExpValue& a, const ExpValue& b);
};

using ExpArguments = std::span<const ExpValue>;

}  // namespace zarn
