#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsPoisonPower(BuffFuncs&) {}

}  // namespace zarn
