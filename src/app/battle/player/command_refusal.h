#pragma once

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"
#include "host/commands/input_cmd.h"

namespace zarn {

// Tells in the player's log why a command that was pressed just now does nothing at once, when reasons are told.
HIDDEN void TellRefusedCommand(const Ptr<PlayerObj>& player, InputCmd command, bool isBlocked);

}  // namespace zarn
