#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddHeroesLentSkills(BuffFuncs&) {}

}  // namespace zarn
