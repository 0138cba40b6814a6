#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersMiHits(ScriptKinds&) {}

}  // namespace zarn
