#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsPoisonDragon(BuffFuncs&) {}

}  // namespace zarn
