/*
 * Turns a frame's time into two outputs, one for the action and one for motions, which share the
 * real delta but may differ in scale. SetHurtFreeze and SetFastForwardTimeNextFrame store a
 * request, and UpdateTiming carries it out. A fast forward comes first and replaces freezes,
 * ratios and scales for that one frame.
 */
#include "app/battle/actor/actor_timing.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_define.h"

namespace zarn {
namespace {

// Cut off at zero so that a large slowdown can't turn time backwards: -0.3 gives 0.7, -1.5 gives
// 0.
Fp Ratio(Fp added) {
  const Fp ratio = Fp::FastAdd(Fp::One, added);
  return ratio > Fp::Zero ? ratio : Fp::Zero;
}

Fp Scale(bool isFrozen, Fp frameScale, Fp buffRatio, Fp actionScale) {
  // A freeze starts at zero, which no later factor can lift.
  Fp scale = isFrozen ? Fp::Zero : Fp::One;
  for (const Fp factor : {frameScale, buffRatio, actionScale}) {
    if (factor != Fp::One) scale = Fp::FastMul(scale, factor);
  }
  return scale;
}

}  // namespace

ActorTiming::ActorTiming(Ptr<ActorBase> owner) : Owner(owner) {
  FSP_TRACK(2730, owner);
  Reset();
}

void ActorTiming::Reset() {
  FSP_TRACK(2731);
  HurtFreezeMotionDuration = HurtFreezeDuration = HurtFreezeEllaps = Fp::Zero;
  m_FastForwardToTime = false;
  m_FastForwardTimeTo = Fp::Zero;
}

void ActorTiming::UpdateTiming(DeltaTimeAndScale time, Fp actionTimeScaleMul, Fp activeActionTimeScaleAdd,
                               Fp activeMotionTimeScaleAdd, Fp passiveActionTimeScaleAdd, Fp passiveMotionTimeScaleAdd) {
  FSP_TRACK(2732, actionTimeScaleMul, activeActionTimeScaleAdd, activeMotionTimeScaleAdd, passiveActionTimeScaleAdd,
            passiveMotionTimeScaleAdd);
  const Fp realDelta = time.RealDeltaTime();
  if (m_FastForwardToTime && realDelta > Fp::Zero) {
    // The scale covers the whole way in one frame: from 1 to 1.5 with a delta of 0.1 it is 5. A
    // zero delta can't be divided by, so the request then waits for a later frame.
    const Fp scale = (m_FastForwardTimeTo - m_FastForwardTimeFrom) / realDelta;
    Output.ActionTime.SetRealTimeAndScale(realDelta, scale);
    Output.MotionTime.SetRealTimeAndScale(realDelta, scale);
    m_FastForwardToTime = false;
    return;
  }

  HurtFreezeEllaps = Fp::FastAdd(HurtFreezeEllaps, time.DeltaTime());
  // Strictly greater, so a freeze of 0.1 still holds when exactly 0.1 has passed and ends on the
  // next step. One counter serves both durations, as SetHurtFreeze starts them together.
  if (HurtFreezeEllaps > HurtFreezeDuration) HurtFreezeDuration = Fp::Zero;
  if (HurtFreezeEllaps > HurtFreezeMotionDuration) HurtFreezeMotionDuration = Fp::Zero;

  const bool isPassive = ActorDefine::IsPassiveState(Owner->ActionMgr->CurrentActionType());
  const Fp actionRatio = Ratio(isPassive ? passiveActionTimeScaleAdd : activeActionTimeScaleAdd);
  const Fp motionRatio = Ratio(isPassive ? passiveMotionTimeScaleAdd : activeMotionTimeScaleAdd);
  Output.ActionTime.SetRealTimeAndScale(
      realDelta, Scale(HurtFreezeDuration > Fp::Zero, time.TimeScale(), actionRatio, actionTimeScaleMul));
  Output.MotionTime.SetRealTimeAndScale(
      realDelta, Scale(HurtFreezeMotionDuration > Fp::Zero, time.TimeScale(), motionRatio, actionTimeScaleMul));
}

void ActorTiming::SetHurtFreeze(Fp actionFreeze, Fp motionFreeze) {
  FSP_TRACK(2733, actionFreeze, motionFreeze);
  // A new freeze replaces the running one, even by a shorter time.
  HurtFreezeDuration = actionFreeze;
  HurtFreezeMotionDuration = motionFreeze;
  HurtFreezeEllaps = Fp::Zero;
}

void ActorTiming::SetFastForwardTimeNextFrame(Fp actionTime) {
  FSP_TRACK(2734, actionTime);
  m_FastForwardToTime = true;
  m_FastForwardTimeFrom = Owner->ActionMgr->Time;
  m_FastForwardTimeTo = actionTime;
}

void ActorTiming::DebugDump(std::string&) { FSP_TRACK(2735); }

}  // namespace zarn
