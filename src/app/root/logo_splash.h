#pragma once

#include "engine/core/task.h"
#include "engine/scene/component.h"

namespace zarn {

class Animator;

// The logo that covers the start. It is shown for a while at least, and fades once there is a scene.
class LogoSplash : public Component {
 public:
  float minDuration = 2;  // seconds

  // An animator below it is told by `loadingFinished`, and has faded at the end of its state `logofadeout`.
  Task<> FadeoutAndDestroy();
  // Now, however short it was shown.
  Task<> fadeoutAndDestroy() {
    targetTime = 0;
    return FadeoutAndDestroy();
  }

  HIDDEN void Awake() override;

 private:
  bool HasFaded() const;

  Ptr<Animator> _animator;
  double targetTime = 0;
};

}  // namespace zarn
