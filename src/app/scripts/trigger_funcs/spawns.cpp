#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddSpawns(TriggerFuncs&) {}

}  // namespace zarn
