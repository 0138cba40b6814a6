#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGuestsMorve(BuffFuncs&) {}

}  // namespace zarn
