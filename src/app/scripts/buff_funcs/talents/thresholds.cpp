#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddTalentsThresholds(BuffFuncs&) {}

}  // namespace zarn
