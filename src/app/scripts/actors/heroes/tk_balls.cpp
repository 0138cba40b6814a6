#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesTkBalls(ScriptKinds&) {}

}  // namespace zarn
