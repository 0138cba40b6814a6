#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddSummons(ActorFuncs&) {}

}  // namespace zarn
