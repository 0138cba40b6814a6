#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsBindings(BuffFuncs&) {}

}  // namespace zarn
