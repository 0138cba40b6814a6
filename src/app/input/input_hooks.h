#pragma once

#include <functional>
#include <string>

#include "engine/scene/component.h"
#include "fixed/fp_vector.h"
#include "host/commands/input_cmd.h"

// What the input manager needs of the rooms above. What is not filled does nothing.
namespace zarn {

struct InputHooks {
  // Take commands instead of the local battle. Whoever does fills his place while he exists; an online battle
  // comes before a waiting room.
  using CommandReceiver = std::function<void(InputCmd command, bool pressed, Fp2 direction)>;
  CommandReceiver sendToBattle, sendToWaitingRoom;
  std::function<void(Fp2 direction)> showOwnDirection;  // at once, before the online battle's logic answers

  std::function<Ptr<Component>(const std::string& name)> openWindow;  // or finds it open
  std::function<void(const std::string& name)> closeWindow;
};
inline InputHooks inputHooks;

}  // namespace zarn
