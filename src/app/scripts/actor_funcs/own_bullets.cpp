#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddOwnBullets(ActorFuncs&) {}

}  // namespace zarn
