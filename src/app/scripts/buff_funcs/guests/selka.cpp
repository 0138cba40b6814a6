#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGuestsSelka(BuffFuncs&) {}

}  // namespace zarn
