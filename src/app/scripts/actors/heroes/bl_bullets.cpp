#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesBlBullets(ScriptKinds&) {}

}  // namespace zarn
