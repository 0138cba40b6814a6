#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesHb(ScriptKinds&) {}

}  // namespace zarn
