#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddEffects(ActorFuncs&) {}

}  // namespace zarn
