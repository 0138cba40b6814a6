#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddHeroesFreezes(BuffFuncs&) {}

}  // namespace zarn
