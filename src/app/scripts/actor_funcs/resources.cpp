#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddResources(ActorFuncs&) {}

}  // namespace zarn
