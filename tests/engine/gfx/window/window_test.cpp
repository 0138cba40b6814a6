/*
 * Checks how a window passes SDL's events on to the rest of the engine. Tests push events into
 * SDL's own queue, and the next step of the bench lets the window take them out. The effects are
 * then read from static state such as Screen, FrameRate and MainLoop, or from the notes that a
 * listening component leaves in the bench. The table of sizes needs no window and calls the
 * fitting function directly.
 */
#include <SDL2/SDL.h>

#include <cstdlib>

#include "engine/bench.h"
#include "engine/core/frame_rate.h"
#include "engine/gfx/screen.h"
#include "engine/gfx/window.h"

// On a display that only the window library sees.

// The driver leaves memory behind when the library unloads it, and by then nobody can tell whose it was.
extern "C" const char* __asan_default_options() { return "detect_leaks=0"; }

namespace zarn {
namespace {

class Listener : public Component {
 public:
  void OnApplicationFocus(bool focused) override { Bench::Note(focused ? "focus" : "no focus"); }
  void OnApplicationPause(bool paused) override { Bench::Note(paused ? "pause" : "resume"); }
};

class Windows : public testing::Test {
 protected:
  // SDL reads this variable when its video part starts, so it has to be set before the fixture
  // builds its first window.
  static void SetUpTestSuite() { setenv("SDL_VIDEODRIVER", "offscreen", 1); }

  void Send(SDL_WindowEventID kind) {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = static_cast<Uint8>(kind);
    SDL_PushEvent(&event);
    bench.Step();
  }

  Bench bench;
  Window window{{.title = "Test", .width = 320, .height = 200}};
};

TEST_F(Windows, GivesTheScreenItsSize) {
  EXPECT_EQ(Screen::width(), 320);
  EXPECT_GT(Screen::dpi(), 0);
  EXPECT_GT(Screen::resolutions().Count(), 0);
  int changes = 0;
  // Kept in a variable so that the same listener can be removed again; it refers to a local
  // counter, which it must not outlive.
  const Event<>::Listener listener([&] { ++changes; });
  Screen::SizeChanged.Add(listener);
  Screen::SetResolution(400, 300, false);
  bench.Step();
  Screen::SizeChanged.Remove(listener);
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(Screen::height(), 300);
  EXPECT_EQ(window.GetGraphics().Picture()->width(), 400);
}

TEST(WindowSize, FitsTheDisplay) {
  // The proportions stay and the tighter side decides: with 700 free rows, 1280 * 700 / 720 gives
  // 1244 columns.
  const struct {
    Resolution wanted, free, size;
  } cases[] = {
      {{1280, 720}, {1920, 1080}, {1280, 720}},
      {{1280, 720}, {1280, 700}, {1244, 700}},
      {{1280, 720}, {1024, 768}, {1024, 576}},
      {{1280, 720}, {0, 0}, {1280, 720}},  // a display that doesn't tell
  };
  for (const auto& [wanted, free, size] : cases) EXPECT_EQ(Window::Fit(wanted, free), size) << free.width;
}

TEST_F(Windows, TellsComponentsOfFocusAndPauses) {
  GameObject::Create()->AddComponent<Listener>();
  Send(SDL_WINDOWEVENT_FOCUS_GAINED);
  // Drops the notes so far, so that the sequence below begins with the loss of focus.
  bench.TakeNotes();
  Send(SDL_WINDOWEVENT_FOCUS_LOST);
  // A second loss in a row adds no note: the expected text has "no focus" once.
  Send(SDL_WINDOWEVENT_FOCUS_LOST);
  int frames = 0;
  window.GetGraphics().Presented.Add([&] { ++frames; });
  Send(SDL_WINDOWEVENT_MINIMIZED);
  EXPECT_TRUE(window.IsMinimized());
  EXPECT_EQ(frames, 0) << "nobody sees them";
  Send(SDL_WINDOWEVENT_RESTORED);
  EXPECT_EQ(frames, 1);
  Send(SDL_WINDOWEVENT_FOCUS_GAINED);
  EXPECT_EQ(bench.TakeNotes(), "no focus pause resume focus");
}

TEST_F(Windows, WhoDoesSomethingIsAnsweredAtOnceAndSmoothly) {
  bench.Step();
  EXPECT_FALSE(window.HasEvents());
  SDL_Event event{};
  event.type = SDL_KEYDOWN;
  SDL_PushEvent(&event);
  EXPECT_TRUE(window.HasEvents());
  FrameRate::isQuietPlace = true;
  bench.Step();
  EXPECT_FALSE(window.HasEvents());
  EXPECT_FALSE(FrameRate::IsCalm());
  // The flag is static and would otherwise stay set for later tests.
  FrameRate::isQuietPlace = false;
}

TEST_F(Windows, ClosingEndsTheLoopAndOthersSeeEveryEvent) {
  int keys = 0;
  window.DeviceEvent.Add([&](const SDL_Event& event) { keys += event.type == SDL_KEYDOWN; });
  SDL_Event event{};
  event.type = SDL_KEYDOWN;
  SDL_PushEvent(&event);
  bench.Step();
  EXPECT_EQ(keys, 1);
  EXPECT_FALSE(MainLoop::ExitCode());
  event.type = SDL_QUIT;
  SDL_PushEvent(&event);
  bench.Step();
  EXPECT_EQ(MainLoop::ExitCode(), 0);
}

}  // namespace
}  // namespace zarn
