#include "app/client/play.h"
#include "engine/gfx/gles_device.h"
#include "engine/gfx/graphics.h"
#include "ratio.h"

// What the display of a fight adds to a frame in which nothing happens, picture included.

namespace zarn {
namespace {

void Compare() {
  Graphics pictures(std::make_shared<GlesDevice>());
  Play play;
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Fight");
  play.Until([] { return Play::TopWindow() == "Fight"; });
  play.Script("windows = CS.Moxa.UI.UIManager.Instance; for (const monster of require('lib/fight').mode.monsters) monster.StopAI(true)");
  const auto frames = [&](const char* before) {
    return [&play, before] {
      play.Script(before);
      for (int i = 0; i < 60; ++i) MainLoop::Step(1.0 / 60);
    };
  };
  frames("")();
  CompareRuns("60 frames with the display beside none", frames("windows.AcquireWindow('Fight')"),
              frames("windows.RecycleWindow('Fight', true)"), 1.2);
}

}  // namespace
}  // namespace zarn

int main() { zarn::Compare(); }
