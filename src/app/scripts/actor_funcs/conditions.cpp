#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddConditions(ActorFuncs&) {}

}  // namespace zarn
