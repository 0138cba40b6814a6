#include "app/battle/actor/actor_timing.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorTiming::Reset() { NOT_BUILT("ActorTiming.Reset"); }
void ActorTiming::UpdateTiming(DeltaTimeAndScale, Fp, Fp, Fp, Fp, Fp) { NOT_BUILT("ActorTiming.UpdateTiming"); }
void ActorTiming::SetHurtFreeze(Fp, Fp) { ThrowNotBuilt("ActorTiming.SetHurtFreeze"); }
void ActorTiming::SetFastForwardTimeNextFrame(Fp) { ThrowNotBuilt("ActorTiming.SetFastForwardTimeNextFrame"); }
void ActorTiming::DebugDump(std::string&) { NOT_BUILT("ActorTiming.DebugDump"); }

}  // namespace zarn
