#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddBuffRemovals(ActorFuncs&) {}

}  // namespace zarn
