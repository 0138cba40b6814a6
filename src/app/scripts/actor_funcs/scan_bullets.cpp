#include "app/scripts/actor_funcs/themes.h"

namespace zarn {

void AddScanBullets(ActorFuncs&) {}

}  // namespace zarn
