#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddElites(TriggerFuncs&) {}

}  // namespace zarn
