#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesRc(ScriptKinds&) {}

}  // namespace zarn
