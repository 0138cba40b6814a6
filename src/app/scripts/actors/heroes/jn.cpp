#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesJn(ScriptKinds&) {}

}  // namespace zarn
