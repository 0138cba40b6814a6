#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddBossesMi(BuffFuncs&) {}

}  // namespace zarn
