#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddHeroCopies(ActorFuncs&) {}

}  // namespace zarn
