#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddChains(TriggerFuncs&) {}

}  // namespace zarn
