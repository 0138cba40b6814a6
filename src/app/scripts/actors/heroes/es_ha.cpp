#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesEsHa(ScriptKinds&) {}

}  // namespace zarn
