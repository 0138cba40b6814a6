#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddScans(ActorFuncs&) {}

}  // namespace zarn
