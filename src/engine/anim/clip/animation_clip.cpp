/*
 * Maps played time, which counts on through the rounds of a loop, to a time within the clip, and
 * sends the events passed on the way.
 */
#include "engine/anim/clip/animation_clip.h"

#include <cmath>

#include "engine/anim/clip/passed_events.h"

namespace zarn {

float AnimationClip::length() const {
  if (duration > 0) return duration;
  float last = 0;
  for (const ClipCurve& animated : curves) {
    for (const AnimationCurve& curve : animated.curves) last = std::max(last, curve.endTime());
  }
  return last;
}

float AnimationClip::TimeAt(double played) const {
  const double whole = static_cast<double>(length());
  if (!isLooping || whole <= 0) return static_cast<float>(std::clamp(played, 0.0, whole));
  // fmod keeps the sign: with a length of 2, 5 gives 1, but -0.5 stays -0.5 and has to become 1.5.
  const double rest = std::fmod(played, whole);
  return static_cast<float>(rest < 0 ? rest + whole : rest);
}

void AnimationClip::SendEvents(const GameObject& receiver, double from, double to) const {
  // 0 makes each event count once, at its own time.
  const double round = isLooping ? static_cast<double>(length()) : 0;
  for (const auto& [moment, event] : PassedEvents(events, round, from, to)) {
    receiver.SendMessage(event.method, event.argument);
  }
}

}  // namespace zarn
