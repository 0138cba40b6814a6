#include "app/scripts/actors/themes.h"

namespace zarn {

void AddBlessingsIce(ScriptKinds&) {}

}  // namespace zarn
