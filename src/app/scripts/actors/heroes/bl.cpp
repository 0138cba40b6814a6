#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesBl(ScriptKinds&) {}

}  // namespace zarn
