#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddHeroesRc(BuffFuncs&) {}

}  // namespace zarn
