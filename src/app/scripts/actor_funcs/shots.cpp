#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddShots(ActorFuncs&) {}

}  // namespace zarn
