#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsFireSpirits(BuffFuncs&) {}

}  // namespace zarn
