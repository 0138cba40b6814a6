#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddBlades(TriggerFuncs&) {}

}  // namespace zarn
