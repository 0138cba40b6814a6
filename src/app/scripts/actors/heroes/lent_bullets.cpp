#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesLentBullets(ScriptKinds&) {}

}  // namespace zarn
