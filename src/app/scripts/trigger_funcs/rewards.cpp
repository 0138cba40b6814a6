#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddRewards(TriggerFuncs&) {}

}  // namespace zarn
