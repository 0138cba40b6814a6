/*
 * Registers small monsters that differ in name and trace numbers, and two twins of kinds that are
 * already there.
 */
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/kind_steps.h"

namespace zarn {

void AddGuestsMonsters(ScriptKinds& k) {
  struct Small {
    const char* name;
    int map, gone;
  };
  for (const Small& small : {Small{"flyinsects_p_big_morve", 3107, 3106},
                             {"mage_rb_morve", 3193, 3192},
                             {"mage_v3_rb_morve", 3197, 3196},
                             {"zz_morve", 3349, 3348},
                             {"zz_purple_morve", 3361, 3360}}) {
    k[small.name] = {.trace = {.map = small.map, .gone = small.gone}, .gone = {ClearToKept}};
  }
  // Made from "destroy_002", so that kind must be registered before this runs. The same holds for
  // "unknown".
  k["destroy_002_morve"] = Twin(k["destroy_002"], {.map = 3064, .gone = 3063});
  k["unknown_morve"] = Twin(k["unknown"], {.map = 3339, .born = 3337, .gone = 3338});
}

}  // namespace zarn
