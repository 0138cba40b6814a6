#include "app/scripts/actors/themes.h"

namespace zarn {

void AddBlessingsLight(ScriptKinds&) {}

}  // namespace zarn
