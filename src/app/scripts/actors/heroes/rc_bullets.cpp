#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesRcBullets(ScriptKinds&) {}

}  // namespace zarn
