#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsMorveHits(ScriptKinds&) {}

}  // namespace zarn
