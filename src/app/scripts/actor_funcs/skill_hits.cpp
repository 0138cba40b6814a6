#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddSkillHits(ActorFuncs&) {}

}  // namespace zarn
