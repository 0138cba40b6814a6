#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGenericLinks(BuffFuncs&) {}

}  // namespace zarn
