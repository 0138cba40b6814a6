#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsTotemChain(BuffFuncs&) {}

}  // namespace zarn
