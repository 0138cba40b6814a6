#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddThunder(TriggerFuncs&) {}

}  // namespace zarn
