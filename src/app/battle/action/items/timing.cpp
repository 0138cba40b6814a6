/*
 * Decides which moments fall into a stretch of an action's time. Windows for single triggers
 * exclude their start and include their end, so adjoining frames meet a trigger just once;
 * repeated emissions include the start and exclude the end.
 */
#include "app/battle/action/items/timing.h"

#include <algorithm>

namespace zarn {
namespace {

Fp AtLeastFirstMoment(Fp time) { return time < Fp::Point001 ? Fp::Point001 : time; }

}  // namespace

EmissionSchedule::EmissionSchedule(const ActionLogicTimeConfig& config, const ActionLogicCurrentTime& window)
    : window(window), start(config.Start) {
  // An interval of 0 passes IsRepeat but would divide by zero below, so it gives a single moment
  // too.
  if (!config.IsRepeat() || config.Interval <= Fp::Zero) {
    end = window.Contains(start) ? 1 : 0;
    return;
  }
  interval = config.Interval;
  if (window.EndTime < start || window.StartTime > config.End) return;
  // With start 0, interval 0.5 and a window from 0.6 to 1.2, index is 1 and end is 3; Next drops
  // 0.5 and emits 1.0 with index 2.
  index = std::max(0, static_cast<int32_t>((window.StartTime - start).value / interval.value));
  end = static_cast<int32_t>((window.EndTime - start).value / interval.value) + 1;
}

bool EmissionSchedule::Next(ActionLogicTimeIntervalAndIndexPair& emission) {
  while (index < end) {
    const Fp time = Fp::FastAdd(start, Fp::RawFp(interval.value * index));
    emission = {time, index++};
    // A single moment was already tested against the window in the constructor.
    if (interval == Fp::Zero || (window.StartTime <= time && time < window.EndTime)) return true;
  }
  return false;
}

bool ActionTimeCheck::IsDue(Fp trigger, Fp windowStart, Fp windowEnd) {
  const Fp due = AtLeastFirstMoment(trigger);
  return windowStart < due && due <= windowEnd;
}

bool ActionTimeCheck::IsInRange(Fp start, Fp end, Fp time) {
  const Fp now = AtLeastFirstMoment(time);
  return start < now && now <= end;
}

bool ActionTimeCheck::IsInRangeOrCovered(Fp start, Fp end, Fp windowStart, Fp windowEnd) {
  // Without this, a reversed range such as 0.2 to 0.1 would count as covered by a frame from 0.05
  // to 0.3.
  if (start > end) return false;
  return IsInRange(start, end, windowEnd) ||
         (AtLeastFirstMoment(windowStart) <= start && AtLeastFirstMoment(windowEnd) >= end);
}

}  // namespace zarn
