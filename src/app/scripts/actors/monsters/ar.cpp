#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersAr(ScriptKinds&) {}

}  // namespace zarn
