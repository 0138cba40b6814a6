#include "app/battle/action/items/timing.h"

#include "app/battle/not_built.h"

namespace zarn {

bool ActionTimeCheck::IsDue(Fp, Fp, Fp) {
  NOT_BUILT("ActionTimeCheck.IsDue");
  return {};
}
bool ActionTimeCheck::IsInRange(Fp, Fp, Fp) {
  NOT_BUILT("ActionTimeCheck.IsInRange");
  return {};
}
bool ActionTimeCheck::IsInRangeOrCovered(Fp, Fp, Fp, Fp) {
  NOT_BUILT("ActionTimeCheck.IsInRangeOrCovered");
  return {};
}

}  // namespace zarn
