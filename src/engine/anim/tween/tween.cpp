#include "engine/anim/tween/tween.h"

#include <cmath>

#include "engine/core/number.h"

namespace zarn {

void Tween::SetEaseCurve(AnimationCurve curve) {
  easeFunction = [curve = std::move(curve)](float time, float duration) {
    return curve.Evaluate(duration > 0 ? time / duration : 1);
  };
}

void Tween::SetTarget(Ptr<Object> target) {
  owner = target;
  hasOwner = static_cast<bool>(target);
}

double Tween::TotalLength() const { return loops < 0 ? static_cast<double>(INFINITY) : CycleLength() * std::max(loops, 1); }

Tween::Moment Tween::MomentAt(double place) const {
  const double length = CycleLength();
  const int64_t last = loops < 0 ? INT64_MAX : std::max(loops, 1) - 1;
  Moment moment;
  moment.cycle = length > 0 ? std::min(Floor<int64_t>(place / length), last) : loops < 0 ? 0 : last;
  moment.time = length > 0 ? std::min(place - static_cast<double>(moment.cycle) * length, length) : 0;
  moment.isBackwards = loopType == LoopType::Yoyo && moment.cycle % 2 == 1;
  if (moment.isBackwards) moment.time = length - moment.time;
  return moment;
}

void Tween::MoveTo(double newPosition) {
  if (!hasBegun) {
    hasBegun = true;
    Begin();
  }
  const double total = TotalLength();
  position = std::clamp(newPosition, 0.0, total);
  const bool ends = newPosition >= total;
  Show(MomentAt(position));
  if (!Ended()) onUpdate();
  if (!ends || Ended() || position < total) return;  // a listener may have moved it
  isDone = true;
  onComplete();
  if (isDone && !isKept && !isPart) Kill();
}

void Tween::Advance(double seconds) {
  if (hasOwner && !owner) Kill();
  if (Ended() || !isPlaying()) return;
  seconds *= static_cast<double>(timeScale);
  const double wait = static_cast<double>(delay);
  if (waited < wait) {
    waited += seconds;
    if (waited < wait) return;
    seconds = waited - wait;
  }
  MoveTo(position + seconds);
}

void Tween::PlaceAt(double time) {
  if (hasOwner && !owner) return Kill();
  const double place = time * static_cast<double>(timeScale) - static_cast<double>(delay);
  const bool isUntouched = position == 0 && !isDone;
  if (place < 0 ? isUntouched : isDone && place >= TotalLength()) return;
  isDone = false;
  MoveTo(place);
}

void Tween::Kill() {
  End();
  // They may hold this very tween.
  onUpdate = onComplete = nullptr;
  easeFunction = nullptr;
}

void Tween::Play() { isRunning = true; }

void Tween::TogglePause() { isRunning = !isRunning; }

void Tween::Rewind() {
  waited = 0;
  position = 0;
  isDone = false;
  isRunning = false;
  if (hasBegun) Show({});
}

void Tween::Restart() {
  Rewind();
  isRunning = true;
}

void Tween::Complete() {
  if (!isDone && loops >= 0) MoveTo(TotalLength());
}

void Tween::Goto(float time, bool andPlay) {
  waited = static_cast<double>(delay);
  isDone = false;
  isRunning = andPlay;
  MoveTo(static_cast<double>(time));
}

}  // namespace zarn
