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

// Whether something is due. Times of 0 count as 0.001, so that the first frame of an action meets them once.
struct ActionTimeCheck {
  static bool IsDue(Fp trigger, Fp windowStart, Fp windowEnd);
  static bool IsInRange(Fp start, Fp end, Fp time);
  static bool IsInRangeOrCovered(Fp start, Fp end, Fp windowStart, Fp windowEnd);
};

// ---- Items by how they tell their time. Each kind keeps it in fields of its own.

class ActionTimedTriggerer : public Object {
 public:
  PROPERTY virtual Fp TimeTrigger() const = 0;
  virtual void SetTimeTrigger(Fp time) = 0;
  bool CheckActionTimeTriggerer(Fp timeStart, Fp timeEnd) const {
    return ActionTimeCheck::IsDue(TimeTrigger(), timeStart, timeEnd);
  }
};

// Of what is only seen and felt.
class ActionTimedTriggererFloat : public Object {
 public:
  PROPERTY virtual float TimeTrigger() const = 0;
  virtual void SetTimeTrigger(float time) = 0;
  bool CheckActionTimeTriggerer(Fp timeStart, Fp timeEnd) const {
    return ActionTimeCheck::IsDue(Fp(TimeTrigger()), timeStart, timeEnd);
  }
};

class ActionTimeRangeTrigerer : public Object {
 public:
  PROPERTY virtual Fp TimeStart() const = 0;
  virtual void SetTimeStart(Fp time) = 0;
  PROPERTY virtual Fp TimeEnd() const = 0;
  virtual void SetTimeEnd(Fp time) = 0;
  bool CheckActionTimeTriggerer(Fp timeCur) const { return ActionTimeCheck::IsInRange(TimeStart(), TimeEnd(), timeCur); }
  // Also when a frame passes over all of it.
  bool CheckActionTimeTiiggererWithContainingCheck(Fp frameStart, Fp frameEnd) const {
    return ActionTimeCheck::IsInRangeOrCovered(TimeStart(), TimeEnd(), frameStart, frameEnd);
  }
};

// ---- The fields that most kinds have

class ActionItemAtTime : public ActionTimedTriggerer {
 public:
  Fp Time;

  Fp TimeTrigger() const override { return Time; }
  void SetTimeTrigger(Fp time) override { Time = time; }
};

class ActionItemAtTimeFloat : public ActionTimedTriggererFloat {
 public:
  float Time = 0;

  float TimeTrigger() const override { return Time; }
  void SetTimeTrigger(float time) override { Time = time; }
};

// Once, or as the action begins or ends.
class ActionItemAtConfig : public ActionTimedTriggerer {
 public:
  Fp Time;  // not read
  Ref<ActionLogicTimeConfig> TimeConfig;

  Fp TimeTrigger() const override { return TimeConfig->Start; }
  void SetTimeTrigger(Fp time) override { TimeConfig->Start = time; }
};

class ActionItemInRange : public ActionTimeRangeTrigerer {
 public:
  zarn::TimeRange TimeRange;

  Fp TimeStart() const override { return TimeRange.Start; }
  void SetTimeStart(Fp time) override { TimeRange.Start = time; }
  Fp TimeEnd() const override { return TimeRange.Finish; }
  void SetTimeEnd(Fp time) override { TimeRange.Finish = time; }
};

// Once, repeatedly, or as the action begins or ends.
class ActionItemRepeated : public ActionTimeRangeTrigerer {
 public:
  Ref<ActionLogicTimeConfig> TimeConfig;

  Fp TimeStart() const override { return TimeConfig->Start; }
  void SetTimeStart(Fp time) override { TimeConfig->Start = time; }
  Fp TimeEnd() const override { return TimeConfig->Interval > Fp::Zero ? TimeConfig->End : TimeConfig->Start; }
  void SetTimeEnd(Fp time) override { TimeConfig->End = time; }
};

}  // namespace zarn
