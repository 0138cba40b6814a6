#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddFireHits(ActorFuncs&) {}

}  // namespace zarn
