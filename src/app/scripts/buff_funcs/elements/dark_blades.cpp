#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsDarkBlades(BuffFuncs&) {}

}  // namespace zarn
