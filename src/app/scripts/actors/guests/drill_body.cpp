#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsDrillBody(ScriptKinds&) {}

}  // namespace zarn
