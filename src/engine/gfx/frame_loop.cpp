#include "engine/gfx/frame_loop.h"

#include <algorithm>
#include <thread>

#include "engine/core/frame_rate.h"
#include "engine/core/main_loop.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/screen.h"
#include "engine/gfx/window.h"

namespace zarn {

using Seconds = std::chrono::duration<double>;

namespace {

void Sleep(std::chrono::time_point<std::chrono::steady_clock, Seconds> end) { std::this_thread::sleep_until(end); }

}  // namespace

FrameLoop::FrameLoop(Window* window) : window(window) {
  began = Clock::now();
  FrameTime::sinceFrameBegan = [] { return Seconds(Clock::now() - began).count(); };
}

FrameLoop::~FrameLoop() {
  FrameTime::sinceFrameBegan = [] { return 0.0; };
}

void FrameLoop::Step() {
  const Clock::time_point now = Clock::now();
  const double passed = Seconds(now - std::exchange(began, now)).count();
  MainLoop::Step(passed);
  Wait();
}

double FrameLoop::UsualRate() const {
  const bool waitsForDisplay = window != nullptr && Screen::vSyncCount > 0;
  if (waitsForDisplay) return Screen::currentResolution().refreshRate * 1.1;  // for drivers that don't
  return Screen::targetFrameRate > 0 ? Screen::targetFrameRate : FrameRate::usual;
}

void FrameLoop::Wait() const {
  const Graphics* pictures = Graphics::Current();
  const bool isSeen = pictures == nullptr || pictures->isSeen, goesOn = FrameRate::TakeGoesOn();
  if (!isSeen && !goesOn) return Rest(Seconds(1 / FrameRate::unseen), Seconds(0.5));
  Sleep(began + Seconds(1 / UsualRate()));
  if (FrameRate::IsCalm()) Rest(Seconds(1 / FrameRate::calm), Seconds(0.008));
}

// For so long since the frame began; but whoever does something is answered after a pause at the latest. Not all systems can
// wait for events without asking for them all the time.
void FrameLoop::Rest(Seconds length, Seconds pause) const {
  const auto end = began + length;
  while (Clock::now() < end && (window == nullptr || !window->HasEvents())) {
    Sleep(std::min<std::chrono::time_point<Clock, Seconds>>(end, Clock::now() + pause));
  }
}

}  // namespace zarn
