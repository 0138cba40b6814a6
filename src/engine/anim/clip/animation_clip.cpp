#include "engine/anim/clip/animation_clip.h"

#include <cmath>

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
  const double rest = std::fmod(played, whole);
  return static_cast<float>(rest < 0 ? rest + whole : rest);
}

void AnimationClip::SendEvents(const GameObject& receiver, double from, double to) const {
  const double whole = static_cast<double>(length());
  const List<ClipEvent> sent = events;  // a receiver may change the clip
  for (const ClipEvent& event : sent) {
    double moment = static_cast<double>(event.time);
    // Of several rounds in one step the latest counts.
    if (isLooping && whole > 0 && to > moment) moment += std::floor((to - moment) / whole) * whole;
    if (moment > from && moment <= to) receiver.SendMessage(event.method, event.argument);
  }
}

}  // namespace zarn
