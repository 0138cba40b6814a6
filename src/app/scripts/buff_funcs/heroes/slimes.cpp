#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddHeroesSlimes(BuffFuncs&) {}

}  // namespace zarn
