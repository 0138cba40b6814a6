#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsMorveMoves(ScriptKinds&) {}

}  // namespace zarn
