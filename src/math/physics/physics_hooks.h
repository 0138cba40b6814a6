#pragma once

#include <functional>

#include "engine/scene/component.h"

namespace zarn {

// What the battle does when the collision world of a scene begins and ends. It fills these at start-up.
struct PhysicsHooks {
  std::function<void()> restartIds;    // of attack boxes and hits, which are counted anew in every battle
  std::function<void()> returnBoxes;   // attack boxes go back into their pool
};
inline PhysicsHooks physicsHooks;

// A trigger region of a stage, which its animation moves and switches in online battles.
class IAnimatedRegion {
 public:
  virtual ~IAnimatedRegion() = default;
  virtual bool& LogicActive() = 0;  // whether it watches
};

}  // namespace zarn
