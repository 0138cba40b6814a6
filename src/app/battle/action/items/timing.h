#pragma once

#include "app/battle/values.h"

namespace zarn {

// When a hit happens: once, or again every `HitInterval`.
class TimeRepeatOrRange : public Object {
 public:
  Fp Start, End, HitInterval = -1;

  Ref<TimeRepeatOrRange> Clone() const { return MakeRef<TimeRepeatOrRange>(*this); }
};

// When an item acts: once or repeatedly by the action's time, or as the action begins or ends.
class ActionLogicTimeConfig : public Object {
 public:
  ActionLogicTimeType StartType = ActionLogicTimeType::ByTime;
  Fp Start, End, Interval = -1;
  ActionLogicStartEndType NonTimeType = ActionLogicStartEndType::Start;

  PROPERTY bool IsRepeat() const { return StartType == ActionLogicTimeType::ByTime && Interval >= Fp::Zero; }
  Ref<ActionLogicTimeConfig> Clone() const { return MakeRef<ActionLogicTimeConfig>(*this); }
};

class ActionLogicTimeCheckRangeConfig : public Object {
 public:
  ActionLogicTimeType StartType = ActionLogicTimeType::ByTime;
  Fp Start, End;
  ActionLogicStartEndType NonTimeType = ActionLogicStartEndType::Start;

  Ref<ActionLogicTimeCheckRangeConfig> Clone() const { return MakeRef<ActionLogicTimeCheckRangeConfig>(*this); }
};

// Whether an item is due. Times of 0 count as 0.001, so that the first frame of an action meets them once.
struct ActionTimeCheck {
  static bool IsDue(Fp trigger, Fp windowStart, Fp windowEnd);
  static bool IsInRange(Fp start, Fp end, Fp time);
  static bool IsInRangeOrCovered(Fp start, Fp end, Fp windowStart, Fp windowEnd);
};

}  // namespace zarn
