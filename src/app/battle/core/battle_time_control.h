#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/core/pointers.h"
#include "fixed/fp.h"

namespace zarn {

// How fast battle time passes: as the battle is told, and slower while hits are shown in slow motion.
class BattleTimeControl : public Object {
 public:
  class SlowMotionPeriod : public Object {
   public:
    Fp Duration, Time;  // in real seconds
    Fp TimeScaleStart, TimeScaleEnd;

    PROPERTY Fp CurTimeScale() const { return TimeScaleStart + Time / Duration * (TimeScaleEnd - TimeScaleStart); }
    std::string ToString() const;
  };

  List<Ref<SlowMotionPeriod>> m_PeriodList;
  static inline List<Ref<SlowMotionPeriod>> s_PeriodRecycle;
  Fp OverallTimeScale = 1;

  void SetSlowMotion(Fp duration, Fp startTimeScale, Fp endTimeScale, bool ignoreSlowMotionSetting);
  void Update(Fp realTimeDelta);
  Fp GetCurTimeScale() const;
  void Reset();
  void DebugDump(std::string&) {}
};

}  // namespace zarn
