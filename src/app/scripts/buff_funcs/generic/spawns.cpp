#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGenericSpawns(BuffFuncs&) {}

}  // namespace zarn
