#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsMorveAttacks(ScriptKinds&) {}

}  // namespace zarn
