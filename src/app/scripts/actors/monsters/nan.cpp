#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersNan(ScriptKinds&) {}

}  // namespace zarn
