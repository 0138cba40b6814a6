#include "app/scripts/actors/themes.h"

namespace zarn {

void AddMonstersDrill(ScriptKinds&) {}

}  // namespace zarn
