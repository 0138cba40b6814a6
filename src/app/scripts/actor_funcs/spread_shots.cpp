#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddSpreadShots(ActorFuncs&) {}

}  // namespace zarn
