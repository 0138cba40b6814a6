/*
 * Plays the game from login through a won fight and back to the lobby, feeding input through a
 * single simulated device in each test. The fixture steps the main loop, waits for windows by
 * name, and runs the fight through a callback that turns a direction and a strike flag into that
 * device's input. Scripts read the game's state, and the moves between windows come from keys,
 * buttons or fingers. Presses and taps are followed by stepped frames, because the game reacts
 * only while the loop runs.
 */
#include <SDL2/SDL.h>

#include "app/client/play.h"
#include "engine/gfx/screen.h"
#include "engine/input/devices.h"
#include "engine/input/package.h"
#include "engine/input/standard_elements.h"

// From the first window through a fight and back, with nothing but one device.
namespace zarn {
namespace {

using Plexin::Controller;
using Plexin::KeyCode;
using Plexin::Package;

class OneDevice : public testing::Test {
 protected:
  // The step is fixed, so 120 frames are two seconds of game time however fast the machine is.
  static void Frames(int count) {
    for (; count > 0; --count) MainLoop::Step(1.0 / 60);
  }
  void Open(const std::string& window) {
    play.Until([&] { return Play::TopWindow() == window; });
    Frames(2);
  }
  bool IsAtFight() {
    return play.Script<bool>("CS.GameInputManager.Instance.CurInputGroup.CurrentSelectable.name === 'Fight'");
  }
  // Towards the enemies, striking without a pause. The last blow can be seen, and opens no door by accident.
  template <class Act> void Fight(const Act& act) {
    play.Until([&] { return play.Script<bool>("CS.Moxa.UI.UIManager.Instance.IsTopWindow('Fight', true)"); });
    play.Script(
        "{ const {hero} = require('lib/fight').mode; hero.BuffMgr.AddBuff('2209', 9999, 1, 1, hero, null, 0, null); }");  // who doesn't dodge
    bool strikes = false;
    int framesSinceEnd = 0;
    play.Until(
        [&] {
          const int direction = play.Script<int>("require('autoplay').findEnemy()");
          // Flips at each poll while the direction is 0, so the button is pressed anew instead of
          // held; any other direction releases it.
          strikes = !strikes && direction == 0;
          act(direction, strikes);
          const bool isOver = play.Script<bool>("Boolean(require('lib/fight').mode.isOver)");
          // Also counts the poll that sees Result, so a window shown at once would leave this at
          // 1.
          if (isOver) ++framesSinceEnd;
          return Play::TopWindow() == "Result";
        },
        /*minutes=*/5);
    EXPECT_GT(framesSinceEnd, 60);
    // Two frames down and two up make 30 more presses on the open Result, none of which may choose
    // anything there.
    for (int i = 0; i < 120; ++i) {
      act(0, i % 4 < 2);
      Frames(1);
    }
    act(0, false);
    Frames(2);
    EXPECT_EQ(Play::TopWindow(), "Result");
    EXPECT_TRUE(play.Script<bool>("require('lib/fight').mode.isWon"));
  }

  Play play;
};

TEST_F(OneDevice, Keyboard) {
  Open("Login");
  const Ref<Controller> keyboard = Package::Instance()->keyboard();
  // Both states last two frames, so the loop gets to see the key down as well as up.
  const auto press = [&](KeyCode key) {
    for (const bool isDown : {true, false}) {
      keyboard->SetButton(static_cast<int>(key), isDown);
      Frames(2);
    }
  };
  press(KeyCode::Return);
  Open("Lobby");
  while (!IsAtFight()) press(KeyCode::DownArrow);
  press(KeyCode::Return);
  Fight([&](int direction, bool strikes) {
    // Both keys are set at each call, so a turn from right to left releases D as it presses A.
    keyboard->SetButton(static_cast<int>(KeyCode::D), direction > 0);
    keyboard->SetButton(static_cast<int>(KeyCode::A), direction < 0);
    keyboard->SetButton(static_cast<int>(KeyCode::J), strikes);
  });
  // The way to the lobby is one step below what Result selects at first.
  press(KeyCode::DownArrow);
  press(KeyCode::Return);
  Open("Lobby");
}

TEST_F(OneDevice, Pad) {
  Open("Login");
  const auto pad = MakeRef<Controller>();
  pad->identity.controllerType = Plexin::ControllerType::Joystick;
  // FindElement looks buttons up by name, so the elements must be there before the first press.
  pad->elements = Plexin::GamepadElements();
  Package::Instance()->Connect(pad);
  const auto press = [&](const char* button) {
    for (const bool isDown : {true, false}) {
      pad->SetButton(pad->FindElement(button)->id, isDown);
      Frames(2);
    }
  };
  press("A");
  Open("Lobby");
  while (!IsAtFight()) press("D-Pad Down");
  press("A");
  Fight([&](int direction, bool strikes) {
    pad->SetAxis(pad->FindElement("Left Stick X")->id, static_cast<float>(direction));
    pad->SetButton(pad->FindElement("X")->id, strikes);
  });
  press("D-Pad Down");
  press("A");
  Open("Lobby");
}

TEST_F(OneDevice, TouchScreen) {
  Open("Login");
  Plexin::Devices devices{Ref<Package>(Package::Instance())};
  std::map<int, SDL_Event> fingers;
  // The finger's earlier state picks the event: down, then motion, then up. Lifting a finger that
  // isn't down does nothing, so Fight may ask for it at each poll.
  const auto touch = [&](int finger, Vector2 place, bool isDown) {
    const bool wasDown = fingers.contains(finger);
    if (!isDown && !wasDown) return;
    SDL_Event event{};
    event.type = !isDown ? SDL_FINGERUP : wasDown ? SDL_FINGERMOTION : SDL_FINGERDOWN;
    event.tfinger.fingerId = finger;
    event.tfinger.x = place.x / static_cast<float>(Screen::width());
    // SDL counts from the top in fractions, places from the bottom in pixels: 180 of 720 becomes
    // 0.75.
    event.tfinger.y = 1 - place.y / static_cast<float>(Screen::height());
    devices.Handle(event);
    if (isDown) fingers[finger] = event;
    else fingers.erase(finger);
  };
  const auto placeOf = [&](const std::string& window, const std::string& path) {
    return play.Script<Vector2>("require('autoplay').placeOf('" + window + "', '" + path + "')");
  };
  const auto tap = [&](const std::string& window, const std::string& path) {
    Open(window);
    const Vector2 place = placeOf(window, path);
    touch(1, place, true);
    Frames(2);
    touch(1, place, false);
    Frames(2);
  };
  tap("Login", "Start");
  tap("Lobby", "Menu/Settings");
  tap("Settings", "Panel/Touch/Layout");
  Open("TouchInputCustomize");
  const auto jump = [&] { return placeOf("TouchInputCustomize", "Area/Jump"); };
  const Vector2 before = jump();
  for (const float way : {0.0f, 40.0f, 80.0f}) {
    touch(1, before + Vector2(-way, way), true);
    Frames(2);
  }
  // The finger lifts at the corner of the screen, yet the button must stay where the last motion
  // left it.
  touch(1, {}, false);
  EXPECT_NEAR((jump() - before).x, -80, 2);
  EXPECT_NEAR((jump() - before).y, 80, 2);
  tap("TouchInputCustomize", "Panel/Restore");
  EXPECT_NEAR((jump() - before).Magnitude(), 0, 2);
  tap("TouchInputCustomize", "Panel/Back");
  tap("Settings", "Back");
  tap("Lobby", "Menu/Fight");
  Open("TouchInput");  // for who came by finger
  const Vector2 stick = placeOf("TouchInput", "Surface/Direction/Stick"), button = placeOf("TouchInput", "Surface/Attack");
  Fight([&](int direction, bool strikes) {
    // A turn from 1 to -1 slides the finger from 50 right to 50 left without lifting it.
    touch(1, stick + Vector2(static_cast<float>(direction) * 50, 0), direction != 0);
    touch(2, button, strikes);
  });
  Open("Result");
  Frames(100);
  tap("Result", "Panel/Lobby");
  Open("Lobby");
  tap("Lobby", "Menu/Settings");  // ends the hint that only lets fingers through to the fens
  EXPECT_EQ(Play::TopWindow(), "Lobby");
  tap("Lobby", "Menu/Settings");
  tap("Settings", "Panel/Touch/Choice");
}

}  // namespace
}  // namespace zarn
