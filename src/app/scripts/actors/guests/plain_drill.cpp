/*
 * Derives "drill_boss_morve" from "drill_boss", then adds the missiles to it.
 */
#include "app/scripts/actors/guests/drill_tools.h"

namespace zarn {

void AddGuestsPlainDrill(ScriptKinds& k) {
  k["drill_boss_morve"] = Twin(k["drill_boss"], {.map = 3094, .born = 3093});
  k["drill_boss_morve"] += Missiles();
}

}  // namespace zarn
