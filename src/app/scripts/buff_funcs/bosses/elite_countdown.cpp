#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddBossesEliteCountdown(BuffFuncs&) {}

}  // namespace zarn
