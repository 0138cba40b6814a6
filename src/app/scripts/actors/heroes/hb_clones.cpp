#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesHbClones(ScriptKinds&) {}

}  // namespace zarn
