#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddIce(TriggerFuncs&) {}

}  // namespace zarn
