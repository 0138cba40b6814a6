/*
 * Lays out chosen settings of an action as twelve int64 numbers in a fixed order, for a trace.
 */
#pragma once

#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/trace_actor.h"

namespace zarn {

// An action in a trace.
template <> struct TraceValue<Ptr<GameActionLogic>> {
  static constexpr int count = 12;
  static void Write(int64_t* numbers, const Ptr<GameActionLogic>& action) {
    // Zeros come first, so a null action still leaves twelve defined numbers rather than whatever
    // the buffer held.
    std::fill_n(numbers, count, 0);
    if (!action) return;
    const GameActionLogic& a = *action;
    // The entries must number exactly count: with fewer than twelve, copy_n below would read past
    // the end.
    const int64_t values[] = {a.Enable,
                              a.AnimateDuration.value,
                              a.TotalDuration.value,
                              a.EnableAnimationTimeMap,
                              a.AnimationRotate.value,
                              a.AutoEndActionWhenMotionEnds,
                              a.InputDirSpeed.x.value,
                              a.InputDirSpeed.y.value,
                              a.InputDirControlsActorDir,
                              a.ProtectTime.value,
                              a.AlphaGradientEnable,
                              a.ActionMaxHitCount};
    std::copy_n(values, count, numbers);
  }
};

}  // namespace zarn
