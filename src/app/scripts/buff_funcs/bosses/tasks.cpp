#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddBossesTasks(BuffFuncs&) {}

}  // namespace zarn
