#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddSkills(ActorFuncs&) {}

}  // namespace zarn
