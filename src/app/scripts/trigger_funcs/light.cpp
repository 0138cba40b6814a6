#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddLight(TriggerFuncs&) {}

}  // namespace zarn
