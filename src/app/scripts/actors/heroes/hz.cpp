#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesHz(ScriptKinds&) {}

}  // namespace zarn
