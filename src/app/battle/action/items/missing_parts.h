#pragma once

#include "app/battle/action/game_action_logic.h"

namespace zarn {

// Authors write only the parts of an item that matter; all others stand there with their defaults. Curves that
// they have drawn become those that battles use.
void MakeMissingParts(GameActionLogic& action);
void MakeMissingParts(ActionHitData& hit);

}  // namespace zarn
