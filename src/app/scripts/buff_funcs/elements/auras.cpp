#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsAuras(BuffFuncs&) {}

}  // namespace zarn
