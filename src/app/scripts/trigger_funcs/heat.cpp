#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddHeat(TriggerFuncs&) {}

}  // namespace zarn
