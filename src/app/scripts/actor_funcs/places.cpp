#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddPlaces(ActorFuncs&) {}

}  // namespace zarn
