#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsDrillBoss(ScriptKinds&) {}

}  // namespace zarn
