#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesRcFrog(ScriptKinds&) {}

}  // namespace zarn
