#include "app/battle/actor/actor_delay_actions.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorDelayActions::Reset() { NOT_BUILT("ActorDelayActions.Reset"); }
void ActorDelayActions::UpdateDelayedFunction(Fp) { NOT_BUILT("ActorDelayActions.UpdateDelayedFunction"); }
void ActorDelayActions::AddDelayedAudio(float, const std::string&) {
  ThrowNotBuilt("ActorDelayActions.AddDelayedAudio");
}
void ActorDelayActions::AddDelayCall(Fp, const std::string&, const std::string&) {
  ThrowNotBuilt("ActorDelayActions.AddDelayCall");
}
void ActorDelayActions::DebugDump(std::string&) { NOT_BUILT("ActorDelayActions.DebugDump"); }

}  // namespace zarn
