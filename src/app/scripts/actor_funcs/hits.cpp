#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddHits(ActorFuncs&) {}

}  // namespace zarn
