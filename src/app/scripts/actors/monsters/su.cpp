#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersSu(ScriptKinds&) {}

}  // namespace zarn
