#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddHeroesHbRg(BuffFuncs&) {}

}  // namespace zarn
