#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesNo(ScriptKinds&) {}

}  // namespace zarn
