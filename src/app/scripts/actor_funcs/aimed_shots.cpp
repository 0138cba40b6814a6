#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddAimedShots(ActorFuncs&) {}

}  // namespace zarn
