#include "app/battle/action/items/timing.h"

namespace zarn {
namespace {

Fp AtLeastFirstMoment(Fp time) { return time < Fp::Point001 ? Fp::Point001 : time; }

}  // namespace

bool ActionTimeCheck::IsDue(Fp trigger, Fp windowStart, Fp windowEnd) {
  const Fp due = AtLeastFirstMoment(trigger);
  return windowStart < due && due <= windowEnd;
}

bool ActionTimeCheck::IsInRange(Fp start, Fp end, Fp time) {
  const Fp now = AtLeastFirstMoment(time);
  return start < now && now <= end;
}

bool ActionTimeCheck::IsInRangeOrCovered(Fp start, Fp end, Fp windowStart, Fp windowEnd) {
  if (start > end) return false;
  return IsInRange(start, end, windowEnd) ||
         (AtLeastFirstMoment(windowStart) <= start && AtLeastFirstMoment(windowEnd) >= end);
}

}  // namespace zarn
