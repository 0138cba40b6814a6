#include "app/scripts/actors/themes.h"

namespace zarn {

void AddGuestsPlainDrill(ScriptKinds&) {}

}  // namespace zarn
