#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsDrillBarrages(ScriptKinds&) {}

}  // namespace zarn
