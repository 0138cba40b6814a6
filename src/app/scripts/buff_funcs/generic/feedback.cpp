#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddGenericFeedback(BuffFuncs&) {}

}  // namespace zarn
