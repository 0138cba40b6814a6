#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddHeroesShadows(BuffFuncs&) {}

}  // namespace zarn
