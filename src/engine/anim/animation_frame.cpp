/*
 * Hooks the advance of tweens and the turns of animated components into the main loop, and kills
 * the remaining tweens on destruction.
 */
#include "engine/anim/animation_frame.h"

#include "engine/anim/clip/animated_component.h"
#include "engine/anim/tween/tweens.h"
#include "engine/core/frame_time.h"

namespace zarn {

AnimationFrame::AnimationFrame() {
  const auto add = [&](FramePhase phase, std::function<void()> call) {
    hooks.push_back(MainLoop::AddHook(phase, 0, std::move(call)));
  };
  add(FramePhase::Tweens, [] { Tweens::Advance(TweenUpdate::Normal, FrameTime::deltaTime, FrameTime::unscaledDeltaTime); });
  add(FramePhase::Animation, &AnimatedComponent::AnimateAll);
}

// KillAll runs before the member `hooks` is destroyed.
AnimationFrame::~AnimationFrame() { Tweens::KillAll(); }

}  // namespace zarn
