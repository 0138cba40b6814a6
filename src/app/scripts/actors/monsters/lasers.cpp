/*
 * Defines a registration step that leaves the rows unchanged.
 */
#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersLasers(ScriptKinds&) {}

}  // namespace zarn
