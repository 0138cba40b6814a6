/*
 * Registers no kinds: its one function leaves the table as it was.
 */
#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersVolleys(ScriptKinds&) {}

}  // namespace zarn
