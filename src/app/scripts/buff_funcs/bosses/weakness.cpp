#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddBossesWeakness(BuffFuncs&) {}

}  // namespace zarn
