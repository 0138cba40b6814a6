#include "engine/gfx/frame_loop.h"

#include <thread>

#include "engine/core/frame_rate.h"
#include "engine/core/main_loop.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/screen.h"
#include "engine/gfx/window.h"

namespace zarn {

using Seconds = std::chrono::duration<double>;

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
  const auto next = [](double rate) { return began + std::chrono::duration_cast<Clock::duration>(Seconds(1 / rate)); };
  const Graphics* pictures = Graphics::Current();
  if (pictures != nullptr && !pictures->isSeen) return std::this_thread::sleep_until(next(FrameRate::unseen));
  std::this_thread::sleep_until(next(UsualRate()));
  if (!FrameRate::IsCalm()) return;
  if (window != nullptr) window->WaitForEvents(next(FrameRate::calm));
  else std::this_thread::sleep_until(next(FrameRate::calm));
}

}  // namespace zarn
