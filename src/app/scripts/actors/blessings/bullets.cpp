#include "app/scripts/actors/themes.h"

namespace zarn {

void AddBlessingsBullets(ScriptKinds&) {}

}  // namespace zarn
