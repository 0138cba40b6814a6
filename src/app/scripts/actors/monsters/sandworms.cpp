#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersSandworms(ScriptKinds&) {}

}  // namespace zarn
