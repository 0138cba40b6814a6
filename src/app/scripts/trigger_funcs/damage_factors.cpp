#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddDamageFactors(TriggerFuncs&) {}

}  // namespace zarn
