#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesKkBullet(ScriptKinds&) {}

}  // namespace zarn
