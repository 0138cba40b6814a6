#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsFireRoads(BuffFuncs&) {}

}  // namespace zarn
