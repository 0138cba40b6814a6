#include "app/scripts/actors/themes.h"

namespace zarn {

void AddHeroesMa(ScriptKinds&) {}

}  // namespace zarn
