/*
 * Keeps the logo up for a minimum time and destroys it once its fade has ended; without an
 * animator it counts as faded.
 */
#include "app/root/logo_splash.h"

#include "engine/anim/clip/animator.h"
#include "engine/core/frame_time.h"
#include "engine/core/wait.h"
#include "engine/scene/game_object.h"

namespace zarn {

void LogoSplash::Awake() {
  _animator = GetComponentInChildren<Animator>();
  targetTime = FrameTime::realtimeSinceStartup + static_cast<double>(minDuration);
}

bool LogoSplash::HasFaded() const {
  return !_animator || (_animator->stateName() == "logofadeout" && _animator->normalizedTime() >= 0.99f);
}

Task<> LogoSplash::FadeoutAndDestroy() {
  const Ref<LogoSplash> self(this);
  if (self->_animator) self->_animator->SetBool("loadingFinished", true);
  // Awake at 5 with a minimum of 2 gives a target of 7; called at 6, this waits 1 more second.
  const double missing = self->targetTime - FrameTime::realtimeSinceStartup;
  if (missing > 0) co_await WaitRealSeconds(missing);
  // A frame passes before the first look at the animator. The splash may be destroyed during a
  // wait, so self is tested again.
  do {
    co_await WaitNextFrame();
  } while (self && !self->HasFaded());
  if (self) Destroy(&self->gameObject());
}

}  // namespace zarn
