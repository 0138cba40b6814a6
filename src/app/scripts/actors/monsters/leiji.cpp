#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersLeiji(ScriptKinds&) {}

}  // namespace zarn
