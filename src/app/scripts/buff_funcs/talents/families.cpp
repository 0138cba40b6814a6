#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddTalentsFamilies(BuffFuncs&) {}

}  // namespace zarn
