#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddDashes(ActorFuncs&) {}

}  // namespace zarn
