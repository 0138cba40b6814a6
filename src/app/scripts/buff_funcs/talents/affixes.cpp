#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddTalentsAffixes(BuffFuncs&) {}

}  // namespace zarn
