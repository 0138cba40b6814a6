#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddHeroesFrogs(BuffFuncs&) {}

}  // namespace zarn
