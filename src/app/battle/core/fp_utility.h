#pragma once

#include <string_view>

#include "engine/core/json.h"
#include "fixed/fp.h"
#include "math/support/param_set_for_serialize.h"

namespace zarn {

struct FpUtility {
  // From the digits, as they were written.
  static Fp ToFp(const Json& token) { return Fp::Convert(token.ToText()); }
};

struct HelperExt {
  // False without such a parameter. The result is 0 for one that is no number.
  HIDDEN static bool TryGetI(const GamePlay::ParamSetForSerialize& params, std::string_view key, int32_t& result) {
    result = params.GetI(key);
    return params.FindIndexByKey(key) >= 0;
  }
};

}  // namespace zarn
