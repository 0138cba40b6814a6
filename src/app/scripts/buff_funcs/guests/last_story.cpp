#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGuestsLastStory(BuffFuncs&) {}

}  // namespace zarn
