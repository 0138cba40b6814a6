/*
 * Defines a registration step that adds nothing to the rows.
 */
#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersAims(ScriptKinds&) {}

}  // namespace zarn
