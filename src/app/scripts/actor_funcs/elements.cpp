#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddElements(ActorFuncs&) {}

}  // namespace zarn
