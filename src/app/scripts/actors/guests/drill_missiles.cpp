#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsDrillMissiles(ScriptKinds&) {}

}  // namespace zarn
