#include "app/battle/player/i_input.h"

#include "app/battle/not_built.h"

namespace zarn {

void InputCmdState::Clear() { NOT_BUILT("InputCmdState.Clear"); }

}  // namespace zarn
