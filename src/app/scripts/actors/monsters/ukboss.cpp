#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersUkboss(ScriptKinds&) {}

}  // namespace zarn
