#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersSpiderHunt(ScriptKinds&) {}

}  // namespace zarn
