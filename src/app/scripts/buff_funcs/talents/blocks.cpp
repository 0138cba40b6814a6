#include "app/scripts/buff_funcs/themes.h"

namespace zarn {

void AddTalentsBlocks(BuffFuncs&) {}

}  // namespace zarn
