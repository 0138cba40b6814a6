#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddKillsAndBalls(TriggerFuncs&) {}

}  // namespace zarn
