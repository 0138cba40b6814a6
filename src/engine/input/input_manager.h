#pragma once

#include "engine/input/package.h"
#include "engine/scene/component.h"

namespace zarn::Plexin {

// Starts the input of the game, which ends with this component.
class InputManager : public Component {
 public:
  Ref<InputConfig> config;

  PROPERTY Ref<Package> package() const { return started; }
  HIDDEN void Awake() override { started = MakeRef<Package>(config); }
  HIDDEN void OnDestroy() override { started = nullptr; }

 private:
  Ref<Package> started;
};

}  // namespace zarn::Plexin
