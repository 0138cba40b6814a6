#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGenericMotions(BuffFuncs&) {}

}  // namespace zarn
