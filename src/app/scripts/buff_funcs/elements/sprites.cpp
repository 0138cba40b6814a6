#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsSprites(BuffFuncs&) {}

}  // namespace zarn
