#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddFixedShots(ActorFuncs&) {}

}  // namespace zarn
