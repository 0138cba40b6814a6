#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddHitStops(ActorFuncs&) {}

}  // namespace zarn
