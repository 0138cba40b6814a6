#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddIceHits(ActorFuncs&) {}

}  // namespace zarn
