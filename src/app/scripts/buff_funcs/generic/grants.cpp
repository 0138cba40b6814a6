#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGenericGrants(BuffFuncs&) {}

}  // namespace zarn
