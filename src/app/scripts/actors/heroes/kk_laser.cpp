#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesKkLaser(ScriptKinds&) {}

}  // namespace zarn
