#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsBurns(BuffFuncs&) {}

}  // namespace zarn
