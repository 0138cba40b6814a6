#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddPassiveBullets(ActorFuncs&) {}

}  // namespace zarn
