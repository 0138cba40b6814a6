#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersNanBullets(ScriptKinds&) {}

}  // namespace zarn
