#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesRg(ScriptKinds&) {}

}  // namespace zarn
