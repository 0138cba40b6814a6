#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesKk(ScriptKinds&) {}

}  // namespace zarn
