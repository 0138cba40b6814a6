#pragma once

#include <functional>
#include <string>

#include "engine/scene/component.h"

// What the input manager needs of the room above. What is not filled does nothing.
namespace zarn {

struct InputHooks {
  // Of the controls on the touch screen. The room of windows fills them.
  std::function<Ptr<Component>(const std::string& name)> openWindow;  // or finds it open
  std::function<void(const std::string& name)> closeWindow;
};
inline InputHooks inputHooks;

}  // namespace zarn
