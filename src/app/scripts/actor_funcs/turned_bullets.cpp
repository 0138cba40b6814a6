#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddTurnedBullets(ActorFuncs&) {}

}  // namespace zarn
