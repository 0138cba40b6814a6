#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersMi(ScriptKinds&) {}

}  // namespace zarn
