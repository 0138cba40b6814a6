#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsLight(BuffFuncs&) {}

}  // namespace zarn
