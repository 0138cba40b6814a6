#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddFire(TriggerFuncs&) {}

}  // namespace zarn
