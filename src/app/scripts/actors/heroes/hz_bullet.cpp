#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesHzBullet(ScriptKinds&) {}

}  // namespace zarn
