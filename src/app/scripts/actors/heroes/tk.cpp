#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesTk(ScriptKinds&) {}

}  // namespace zarn
