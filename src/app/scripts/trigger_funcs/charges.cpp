#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddCharges(TriggerFuncs&) {}

}  // namespace zarn
