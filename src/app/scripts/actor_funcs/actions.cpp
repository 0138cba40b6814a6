#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddActions(ActorFuncs&) {}

}  // namespace zarn
