#include "engine/anim/tween/tween_sequence.h"

#include <algorithm>
#include <cmath>

namespace zarn {

void TweenSequence::Insert(float time, Ref<Tween> tween) {
  if (!tween) return;
  if (tween->loops < 0) throw ArgumentError("A tween without end can't be a part of a sequence.");
  tween->isPart = true;
  const double start = static_cast<double>(time);
  const double scale = static_cast<double>(tween->timeScale);
  const double end = scale > 0 ? (static_cast<double>(tween->delay) + tween->TotalLength()) / scale : 0;
  length = std::max(length, start + end);
  const auto place = std::upper_bound(parts.begin(), parts.end(), start,
                                      [](double moment, const Part& part) { return moment < part.start; });
  parts.insert(place, {start, std::move(tween)});
}

void TweenSequence::PrependInterval(float seconds) {
  length += static_cast<double>(seconds);
  for (Part& part : parts) part.start += static_cast<double>(seconds);
}

void TweenSequence::Kill() {
  Tween::Kill();
  for (const Part& part : parts) {
    if (part.tween) part.tween->Kill();
  }
}

void TweenSequence::Show(const Moment& moment) {
  // The cycle that it leaves is played to its end, so that nobody misses theirs.
  if (moment.cycle > shown.cycle) PlaceParts(shown.isBackwards ? 0 : length);
  const bool startsAnew = moment.cycle != shown.cycle && loopType == LoopType::Restart;
  if (startsAnew) PlaceParts(0);
  shown.cycle = moment.cycle;
  shown.isBackwards = moment.isBackwards;
  PlaceParts(moment.time);
}

// In the order in which time passes them.
void TweenSequence::PlaceParts(double time) {
  const bool isForwards = time >= shown.time;
  shown.time = time;
  for (size_t i = 0; i < parts.size() && !Ended(); ++i) {
    const Part& part = parts[isForwards ? i : parts.size() - 1 - i];
    const Ref<Tween> tween = part.tween;  // a listener may add parts
    if (tween) tween->PlaceAt(time - part.start);
  }
}

}  // namespace zarn
