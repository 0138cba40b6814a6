#include "app/battle/action/expression/exp_value.h"

#include "app/battle/not_built.h"

namespace zarn {

int32_t ExpValue::ToInt() const {
  NOT_BUILT("ExpValue.ToInt");
  return {};
}
Fp ExpValue::ToFp() const {
  NOT_BUILT("ExpValue.ToFp");
  return {};
}
bool ExpValue::ToBool() const {
  NOT_BUILT("ExpValue.ToBool");
  return {};
}
std::string ExpValue::ToString() const {
  NOT_BUILT("ExpValue.ToString");
  return {};
}
ExpValue ExpValue::Greater(const ExpValue&, const ExpValue&) { ThrowNotBuilt("ExpValue.Greater"); }
ExpValue ExpValue::GreaterEqual(const ExpValue&, const ExpValue&) { ThrowNotBuilt("ExpValue.GreaterEqual"); }
ExpValue ExpValue::Less(const ExpValue&, const ExpValue&) { ThrowNotBuilt("ExpValue.Less"); }
ExpValue ExpValue::LessEqual(const ExpValue&, const ExpValue&) { ThrowNotBuilt("ExpValue.LessEqual"); }
ExpValue ExpValue::Equal(const ExpValue&, const ExpValue&) { ThrowNotBuilt("ExpValue.Equal"); }
ExpValue ExpValue::NotEqual(const ExpValue&, const ExpValue&) { ThrowNotBuilt("ExpValue.NotEqual"); }

}  // namespace zarn
