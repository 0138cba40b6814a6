#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsDrillRocks(ScriptKinds&) {}

}  // namespace zarn
