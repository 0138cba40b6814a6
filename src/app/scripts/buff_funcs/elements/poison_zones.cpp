#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsPoisonZones(BuffFuncs&) {}

}  // namespace zarn
