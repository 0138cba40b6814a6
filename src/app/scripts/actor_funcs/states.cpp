#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddStates(ActorFuncs&) {}

}  // namespace zarn
