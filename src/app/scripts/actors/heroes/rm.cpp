#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesRm(ScriptKinds&) {}

}  // namespace zarn
