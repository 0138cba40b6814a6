#pragma once

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"

namespace zarn {

// The stage, or the room of a world, that an actor's functions mean. Each device of the arena has another one as the current
// room, so there it is the one in which the actor stands. None outside of all.
Ptr<StageMapModel> StageOf(const Ptr<ActorBase>& actor);

}  // namespace zarn
