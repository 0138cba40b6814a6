#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddScannedActions(ActorFuncs&) {}

}  // namespace zarn
