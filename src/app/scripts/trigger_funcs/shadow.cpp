#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddShadow(TriggerFuncs&) {}

}  // namespace zarn
