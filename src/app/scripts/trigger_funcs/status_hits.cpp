#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {

void AddStatusHits(TriggerFuncs&) {}

}  // namespace zarn
