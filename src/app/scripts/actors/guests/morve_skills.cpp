#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsMorveSkills(ScriptKinds&) {}

}  // namespace zarn
