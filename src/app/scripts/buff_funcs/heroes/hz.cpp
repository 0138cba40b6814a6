#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddHeroesHz(BuffFuncs&) {}

}  // namespace zarn
