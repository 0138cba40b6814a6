#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddMotions(ActorFuncs&) {}

}  // namespace zarn
