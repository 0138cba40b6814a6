#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddVelocities(ActorFuncs&) {}

}  // namespace zarn
