#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesRcAttacks(ScriptKinds&) {}

}  // namespace zarn
