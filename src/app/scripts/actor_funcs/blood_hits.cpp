#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddBloodHits(ActorFuncs&) {}

}  // namespace zarn
