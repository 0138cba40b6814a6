#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGenericTeamSkills(BuffFuncs&) {}

}  // namespace zarn
