#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddBossesStaggers(BuffFuncs&) {}

}  // namespace zarn
