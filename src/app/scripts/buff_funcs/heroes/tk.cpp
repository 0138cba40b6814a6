#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddHeroesTk(BuffFuncs&) {}

}  // namespace zarn
