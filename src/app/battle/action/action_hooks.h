#pragma once

#include <functional>
#include <string>

#include "app/battle/fwd.h"
#include "engine/core/marks.h"
#include "engine/core/pointers.h"

namespace zarn {

// What actions want of the rooms for sound and input, which fill it when the program starts.
struct HIDDEN ActionHooks {
  // Lets the device of a player rumble; `strength` is 0 to 1.
  std::function<void(int32_t playerId, const JoystickVibrationConfig&, float strength)> vibrate;
};
inline ActionHooks actionHooks;

}  // namespace zarn
