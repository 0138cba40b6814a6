#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddHeroesUseLimits(BuffFuncs&) {}

}  // namespace zarn
