#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddTalentsHits(BuffFuncs&) {}

}  // namespace zarn
