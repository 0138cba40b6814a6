/*
 * Writes an actor into a trace as four numbers, and a missing actor as four zeros, so that an
 * entry has the same length either way.
 */
#pragma once

#include "app/battle/actor/actor_base.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

// An actor in a trace: FSP_TRACK(812, actor).
template <> struct TraceValue<Ptr<ActorBase>> {
  static constexpr int count = 4;
  static void Write(int64_t* numbers, const Ptr<ActorBase>& actor) {
    if (!actor) return static_cast<void>(std::fill_n(numbers, count, 0));
    numbers[0] = actor->LimitAudioEvent;
    numbers[1] = static_cast<int64_t>(actor->PlayerIDForFS64);
    numbers[2] = actor->GrassID;
    numbers[3] = actor->UniqueId;
  }
};

}  // namespace zarn
