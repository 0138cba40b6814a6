#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGuestsMorveSkills(BuffFuncs&) {}

}  // namespace zarn
