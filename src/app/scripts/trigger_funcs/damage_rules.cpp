#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddDamageRules(TriggerFuncs&) {}

}  // namespace zarn
