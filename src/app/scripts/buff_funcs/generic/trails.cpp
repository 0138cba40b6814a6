#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGenericTrails(BuffFuncs&) {}

}  // namespace zarn
