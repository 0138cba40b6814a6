#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersSearchlights(ScriptKinds&) {}

}  // namespace zarn
