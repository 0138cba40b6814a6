#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersOre(ScriptKinds&) {}

}  // namespace zarn
