#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsIceSpikes(BuffFuncs&) {}

}  // namespace zarn
