#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersRotating(ScriptKinds&) {}

}  // namespace zarn
