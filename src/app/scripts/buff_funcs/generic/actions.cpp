#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGenericActions(BuffFuncs&) {}

}  // namespace zarn
