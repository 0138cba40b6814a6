#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersTraps(ScriptKinds&) {}

}  // namespace zarn
