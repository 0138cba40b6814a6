#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddTalentsTimedRewards(BuffFuncs&) {}

}  // namespace zarn
