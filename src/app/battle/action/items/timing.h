#pragma once

#include "app/battle/action/copy_item.h"
#include "app/battle/values.h"

namespace zarn {

// When a hit happens: once, or again every `HitInterval`.
class TimeRepeatOrRange : public Object {
 public:
  Fp Start, End, HitInterval = -1;

  Ref<TimeRepeatOrRange> Clone() const { return CopyItem(*this); }
};

// When an item acts: once or repeatedly by the action's time, or as the action begins or ends.
class ActionLogicTimeConfig : public Object {
 public:
  ActionLogicTimeType StartType = ActionLogicTimeType::ByTime;
  Fp Start, End, Interval = -1;
  ActionLogicStartEndType NonTimeType = ActionLogicStartEndType::Start;

  PROPERTY bool IsRepeat() const { return StartType == ActionLogicTimeType::ByTime && Interval >= Fp::Zero; }
  Ref<ActionLogicTimeConfig> Clone() const { return CopyItem(*this); }
};

class ActionLogicTimeCheckRangeConfig : public Object {
 public:
  ActionLogicTimeType StartType = ActionLogicTimeType::ByTime;
  Fp Start, End;
  ActionLogicStartEndType NonTimeType = ActionLogicStartEndType::Start;

  Ref<ActionLogicTimeCheckRangeConfig> Clone() const { return CopyItem(*this); }
};

// The moments of a time configuration that fall into a part of an action's time, in order. It keeps what it
// needs, so that the action may go on while somebody walks through them.
class HIDDEN EmissionSchedule {
 public:
  EmissionSchedule(const ActionLogicTimeConfig& config, const ActionLogicCurrentTime& window);
  bool Next(ActionLogicTimeIntervalAndIndexPair& emission);  // false when there are no more

 private:
  ActionLogicCurrentTime window;
  Fp start, interval;     // no interval: a single moment
  int32_t index = 0, end = 0;  // of repeated ones
};

// Whether an item is due. Times of 0 count as 0.001, so that the first frame of an action meets them once.
struct ActionTimeCheck {
  static bool IsDue(Fp trigger, Fp windowStart, Fp windowEnd);
  static bool IsInRange(Fp start, Fp end, Fp time);
  static bool IsInRangeOrCovered(Fp start, Fp end, Fp windowStart, Fp windowEnd);
};

}  // namespace zarn
