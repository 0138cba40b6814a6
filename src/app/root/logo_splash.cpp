#include "app/root/logo_splash.h"

#include "engine/core/frame_time.h"
#include "engine/core/wait.h"
#include "engine/scene/game_object.h"

namespace zarn {

void LogoSplash::Awake() { targetTime = FrameTime::realtimeSinceStartup + static_cast<double>(minDuration); }

Task<> LogoSplash::FadeoutAndDestroy() {
  const Ref<LogoSplash> self(this);
  const double missing = self->targetTime - FrameTime::realtimeSinceStartup;
  if (missing > 0) co_await WaitRealSeconds(missing);
  if (self) Destroy(&self->gameObject());
}

}  // namespace zarn
