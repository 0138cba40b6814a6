#include "app/battle/actor/actor_shaker.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorShaker::StartShake(float, float, float) { ThrowNotBuilt("ActorShaker.StartShake"); }
void ActorShaker::DoUpdate(float) { NOT_BUILT("ActorShaker.DoUpdate"); }

}  // namespace zarn
