#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGuestsStories(BuffFuncs&) {}

}  // namespace zarn
