#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesHzLent(ScriptKinds&) {}

}  // namespace zarn
