#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsLightning(BuffFuncs&) {}

}  // namespace zarn
