#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddFeedback(ActorFuncs&) {}

}  // namespace zarn
