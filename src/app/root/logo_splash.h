#pragma once

#include "engine/core/task.h"
#include "engine/scene/component.h"

namespace zarn {

// The logo that covers the start. It is shown for a while at least, and fades once there is a scene.
class LogoSplash : public Component {
 public:
  float minDuration = 2;  // seconds

  Task<> FadeoutAndDestroy();

  HIDDEN void Awake() override;

 private:
  double targetTime = 0;
};

}  // namespace zarn
