#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"
#include "fixed/delta_time_and_scale.h"

namespace zarn {

// How fast time passes for an actor: for its action, and for its motions. Hits stop both for a moment.
class ActorTiming : public Object {
 public:
  class TimingOutput : public Object {
   public:
    DeltaTimeAndScale ActionTime, MotionTime;
  };

  Ptr<ActorBase> Owner;
  Fp HurtFreezeMotionDuration, HurtFreezeDuration, HurtFreezeEllaps;
  bool m_FastForwardToTime = false;
  Fp m_FastForwardTimeFrom, m_FastForwardTimeTo;
  TimingOutput Output;

  explicit ActorTiming(Ptr<ActorBase> owner);
  void Reset();
  void UpdateTiming(DeltaTimeAndScale time, Fp actionTimeScaleMul, Fp activeActionTimeScaleAdd, Fp activeMotionTimeScaleAdd,
                    Fp passiveActionTimeScaleAdd, Fp passiveMotionTimeScaleAdd);
  void SetHurtFreeze(Fp actionFreeze, Fp motionFreeze);
  void SetFastForwardTimeNextFrame(Fp actionTime);
  void DebugDump(std::string& sb);
};

}  // namespace zarn
