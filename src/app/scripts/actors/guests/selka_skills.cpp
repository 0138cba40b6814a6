#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsSelkaSkills(ScriptKinds&) {}

}  // namespace zarn
