/*
 * Turns motion data, the motion manager and a motion into plain integers for a trace. Each
 * specialization gives the number of values as count, and Write fills exactly that many, so the
 * buffer must have room for them.
 */
#pragma once

#include "app/battle/action/items/motion_items.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/motion/actor_motion.h"

namespace zarn {

// The data of a motion in a trace, and how one starts.
template <> struct TraceValue<Ptr<AddMotionData>> {
  // Must match the entries of values below, since copy_n reads this many from it.
  static constexpr int count = 10;
  static void Write(int64_t* numbers, const Ptr<AddMotionData>& data) {
    // There is no check for null, so data must be set.
    const AddMotionData& d = *data;
    const int64_t values[] = {d.IsGlobalDelta,
                              d.CanInterrupt,
                              d.UseTargetGroundOffset,
                              d.TargetGroundOffset.value,
                              d.Gravity.value,
                              d.Damp.value,
                              d.NoTargetEndAction,
                              d.EndMotionOnTrackArrived,
                              d.InheriteRemainingSpeedWhenMotionEnds,
                              d.IsActiveAction};
    std::copy_n(values, count, numbers);
  }
};
template <> struct TraceValue<Ptr<ActorMotionMgr>> {
  static constexpr int count = 3;
  // The manager must not be null either.
  static void Write(int64_t* numbers, const Ptr<ActorMotionMgr>& motions) {
    numbers[0] = motions->EnableFriction;
    numbers[1] = motions->IsGrounded;
    numbers[2] = motions->MotionEndFlag;
  }
};
template <> struct TraceValue<Ptr<ActorMotion>> {
  static constexpr int count = 3;
  static void Write(int64_t* numbers, const Ptr<ActorMotion>& motion) {
    // Zeros go in first, so a null motion still fills its places and looks like one with all three
    // flags off.
    std::fill_n(numbers, count, 0);
    if (!motion) return;
    numbers[0] = motion->IsActiveAction;
    numbers[1] = motion->CanInterrupt;
    numbers[2] = motion->InheriteRemainingSpeedWhenMotionEnds;
  }
};

}  // namespace zarn
