#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddTalentsStreaks(BuffFuncs&) {}

}  // namespace zarn
