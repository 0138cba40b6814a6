#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsDarkChains(BuffFuncs&) {}

}  // namespace zarn
