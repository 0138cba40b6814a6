#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddElementsFrost(BuffFuncs&) {}

}  // namespace zarn
