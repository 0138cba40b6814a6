#pragma once

#include <algorithm>

#include "math/support/pvp_define.h"

namespace zarn {

// What displays make of an actor's numbers.
struct StatusValues {
  static int32_t Whole(Fp value) { return static_cast<int32_t>(Fp::Floor(value)); }
  static int32_t Hp(Fp hp) { return hp <= Fp::Zero ? 0 : std::max(Whole(hp), 1); }  // who lives has at least one
  static float Ratio(Fp part, Fp whole) { return whole > Fp::Zero ? PvpDefine::GetFloatSafe(part / whole) : 0; }
  static float Remaining(float remaining, float total) { return remaining > 0 && total > 0 ? remaining / total : 0; }
};

}  // namespace zarn
