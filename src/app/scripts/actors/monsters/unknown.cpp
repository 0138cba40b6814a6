#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersUnknown(ScriptKinds&) {}

}  // namespace zarn
