#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddSingleHits(ActorFuncs&) {}

}  // namespace zarn
