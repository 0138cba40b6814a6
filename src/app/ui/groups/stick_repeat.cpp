/*
 * Turns a held stick into single steps, timed by the unscaled clock.
 */
#include "app/ui/groups/stick_repeat.h"

#include "engine/core/frame_time.h"

namespace zarn {

Vector2 Digitized(Vector2 value) {
  const auto step = [](float part) { return part > 0.5f ? 1.0f : part < -0.5f ? -1.0f : 0.0f; };
  return {step(value.x), step(value.y)};
}

bool StickRepeat::TakeStep() {
  if (direction.Magnitude() <= stickThreshold) {
    repeats = 0;
    lastDirection = {};
    return false;
  }
  direction = direction.Normalized();
  const bool isSameWay = direction.Dot(lastDirection) > 0;
  lastDirection = direction;
  const double now = FrameTime::unscaledTime;
  // Held from 0 s, the stick steps at 0, 0.5, 0.6 and 0.7 s; a turn of 90 degrees or more steps at
  // once.
  if (isSameWay && now - lastTime < (repeats == 0 ? 0.5 : 0.1)) return false;
  repeats = isSameWay ? repeats + 1 : 0;
  lastTime = now;
  return true;
}

}  // namespace zarn
