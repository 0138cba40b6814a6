#include "app/scripts/actors/themes.h"

namespace zarn {

void AddBlessingsThunder(ScriptKinds&) {}

}  // namespace zarn
