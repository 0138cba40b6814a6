#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersSpiderWeb(ScriptKinds&) {}

}  // namespace zarn
