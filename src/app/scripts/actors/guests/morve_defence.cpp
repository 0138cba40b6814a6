#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsMorveDefence(ScriptKinds&) {}

}  // namespace zarn
