#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddTalentsDodges(BuffFuncs&) {}

}  // namespace zarn
