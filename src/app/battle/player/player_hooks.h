#pragma once

#include <functional>
#include <string>

#include "app/battle/values.h"

namespace zarn {

// What players ask of parts that may be missing. They fill these when the program starts; call them by `Ask`.
struct PlayerHooks {
  // Devices tell `OnInputCmdChange` and `OnInputDirChange` of a source that listens.
  std::function<void(PlayerInput& input)> listenToDevices, leaveDevices;

  std::function<void(Ptr<VFXEffectHub> effect, const std::string& atlas, const std::string& sprite)> setEffectIcon;
};
inline PlayerHooks playerHooks;

}  // namespace zarn
