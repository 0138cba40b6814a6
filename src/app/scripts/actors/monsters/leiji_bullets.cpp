#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersLeijiBullets(ScriptKinds&) {}

}  // namespace zarn
