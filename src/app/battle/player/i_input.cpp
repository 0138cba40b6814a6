/*
 * Resets the state of a command without losing which command it is.
 */
#include "app/battle/player/i_input.h"

namespace zarn {

void InputCmdState::Clear() {
  constexpr Fp longAgo = -999999;
  // Saved first, because the assignment below resets Cmd as well.
  const InputCmd cmd = Cmd;
  *this = {};
  Cmd = cmd;
  LastPressTimeStamp = LastUnpressTimeStamp = longAgo;
}

}  // namespace zarn
