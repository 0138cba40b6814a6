#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsSelka(ScriptKinds&) {}

}  // namespace zarn
