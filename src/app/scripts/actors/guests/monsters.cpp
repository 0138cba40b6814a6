#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsMonsters(ScriptKinds&) {}

}  // namespace zarn
