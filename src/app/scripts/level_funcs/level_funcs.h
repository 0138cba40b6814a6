#pragma once

namespace zarn {

// Functions that level scripts and regions call by name.
void AddLevelFuncs();

}  // namespace zarn
