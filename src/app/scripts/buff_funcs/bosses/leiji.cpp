#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddBossesLeiji(BuffFuncs&) {}

}  // namespace zarn
