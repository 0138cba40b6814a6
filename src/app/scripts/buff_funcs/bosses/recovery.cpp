#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddBossesRecovery(BuffFuncs&) {}

}  // namespace zarn
