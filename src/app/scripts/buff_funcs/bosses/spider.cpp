#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddBossesSpider(BuffFuncs&) {}

}  // namespace zarn
