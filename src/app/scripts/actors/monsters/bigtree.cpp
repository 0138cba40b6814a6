#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersBigtree(ScriptKinds&) {}

}  // namespace zarn
