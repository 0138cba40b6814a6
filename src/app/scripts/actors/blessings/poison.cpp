#include "app/scripts/actors/themes.h"

namespace zarn {

void AddBlessingsPoison(ScriptKinds&) {}

}  // namespace zarn
