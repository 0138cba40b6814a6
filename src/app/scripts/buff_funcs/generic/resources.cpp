#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGenericResources(BuffFuncs&) {}

}  // namespace zarn
