#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddPoison(TriggerFuncs&) {}

}  // namespace zarn
