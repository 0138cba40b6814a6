#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersMagnet(ScriptKinds&) {}

}  // namespace zarn
