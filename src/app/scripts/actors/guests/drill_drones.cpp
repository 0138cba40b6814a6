#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsDrillDrones(ScriptKinds&) {}

}  // namespace zarn
