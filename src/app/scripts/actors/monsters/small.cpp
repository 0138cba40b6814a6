#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersSmall(ScriptKinds&) {}

}  // namespace zarn
