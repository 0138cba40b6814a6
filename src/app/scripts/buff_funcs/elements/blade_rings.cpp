#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsBladeRings(BuffFuncs&) {}

}  // namespace zarn
