#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersGuards(ScriptKinds&) {}

}  // namespace zarn
