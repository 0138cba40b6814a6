#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddConditionalBuffs(TriggerFuncs&) {}

}  // namespace zarn
