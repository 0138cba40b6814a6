#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsMorve(ScriptKinds&) {}

}  // namespace zarn
