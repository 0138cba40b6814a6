/*
 * Turns the real length of a frame into game time and a number of fixed steps, and converts wall
 * time to and from counts of 100 ns. Advance comes first in a frame, then BeginFixedStep before
 * each of the steps it returned, and EndFixedSteps after them, because deltaTime holds the step's
 * length in between.
 */
#include "engine/core/frame_time.h"

#include <algorithm>

namespace zarn {

namespace {

constexpr int64_t epochInTicks = 621'355'968'000'000'000;     // 1970 since the year 1
constexpr int64_t epochInFileTime = 116'444'736'000'000'000;  // 1970 since 1601

int64_t SinceEpoch(MachineClock::WallTime time) {
  return std::chrono::duration_cast<std::chrono::nanoseconds>(time.time_since_epoch()).count() / 100;
}

}  // namespace

int FrameTime::Advance(double realSeconds) {
  realtimeSinceStartup += realSeconds;
  const double length = captureDeltaTime > 0 ? static_cast<double>(captureDeltaTime) : realSeconds;
  unscaledDeltaTime = static_cast<float>(length);
  unscaledTime += length;
  // Cut first, scaled afterwards: with the default maximum, a frame of 1 s at timeScale 2 gives
  // two thirds of a second.
  const double step = std::min(length, static_cast<double>(maximumDeltaTime)) * timeScale;
  deltaTime = frameDeltaTime = static_cast<float>(step);
  // The first frame is taken whole; later ones move the average a fifth of the way.
  smoothDeltaTime += (deltaTime - smoothDeltaTime) * (frameCount == 0 ? 1 : 0.2f);
  time += step;
  ++frameCount;
  if (fixedDeltaTime <= 0) return 0;
  unspentFixedTime += step;
  const int steps = static_cast<int>(unspentFixedTime / fixedDeltaTime);
  // The rest waits for later frames: 0.05 s at 0.02 s gives two steps and keeps about 0.01.
  unspentFixedTime -= steps * static_cast<double>(fixedDeltaTime);
  return steps;
}

void FrameTime::BeginFixedStep() {
  isInFixedStep = true;
  deltaTime = fixedDeltaTime;
  fixedTime += fixedDeltaTime;
  fixedUnscaledTime = unscaledTime;
}

void FrameTime::EndFixedSteps() {
  isInFixedStep = false;
  deltaTime = frameDeltaTime;
}

void FrameTime::Reset() {
  time = unscaledTime = fixedTime = fixedUnscaledTime = realtimeSinceStartup = unspentFixedTime = 0;
  deltaTime = frameDeltaTime = unscaledDeltaTime = smoothDeltaTime = captureDeltaTime = 0;
  frameCount = renderedFrameCount = 0;
  timeScale = 1;
  fixedDeltaTime = 0.02f;
  maximumDeltaTime = 1.0f / 3;
  maximumParticleDeltaTime = 0.03f;
}

int64_t ToTicks(MachineClock::WallTime time) { return SinceEpoch(time) + epochInTicks; }
int64_t ToFileTime(MachineClock::WallTime time) { return SinceEpoch(time) + epochInFileTime; }
MachineClock::WallTime FromTicks(int64_t ticks) {
  return MachineClock::WallTime(std::chrono::nanoseconds((ticks - epochInTicks) * 100));
}

}  // namespace zarn
