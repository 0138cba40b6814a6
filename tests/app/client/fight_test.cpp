#include <SDL2/SDL.h>

#include "framework/not_built.h"
#include "app/client/play.h"
#include "engine/gfx/screen.h"
#include "engine/input/devices.h"
#include "engine/input/standard_elements.h"

namespace zarn {
namespace {

using Plexin::Controller;
using Plexin::ControllerType;
using Plexin::Devices;
using Plexin::GamepadElements;
using Plexin::KeyCode;
using Plexin::Package;

class Fights : public testing::Test {
 protected:
  // What the player does before a frame.
  using Act = std::function<void(int direction, bool strikes)>;

  Fights() { play.Tap("Login", "Start"); }
  ~Fights() override { EXPECT_EQ(NotBuiltCalls(), std::vector<std::string>()); }

  void Begin() {
    play.Tap("Lobby", "Menu/Fight");
    play.Until([&] { return Play::TopWindow() == "Fight"; });
    play.Script("mode = require('lib/fight').mode");
  }
  // Towards the enemies, striking without a pause; true when that wins the fight.
  bool Fight(const Act& act, const std::function<bool()>& isAttacking = [] { return true; }) {
    steps.clear();
    bool strikes = false;
    play.Until([&] {
      if (Play::TopWindow() == "Result") return true;
      const int direction = isAttacking() ? play.Script<int>("require('autoplay').findEnemy()") : 0;
      strikes = !strikes && direction == 0 && isAttacking();
      act(direction, strikes);
      const auto state = play.Script<std::string>(
          "[mode.hero, ...mode.monsters].map(actor => `${actor.BaseID} ${actor.ActionMgr.CurrentActionName} ${CS.PvpDefine.GetFloatSafe(actor.Attr.HP)} `).join('')");
      if (steps.empty() || steps.back() != state) steps.push_back(state);
      return false;
    });
    act(0, false);
    const bool isWon = play.Script<bool>("mode.isWon");
    play.Tap("Result", "Panel/Lobby");
    play.Reach("SceneLobby");
    return isWon;
  }

  static Ref<Package> Input() { return Ref(Package::Instance()); }
  static void PlayKeys(int direction, bool strikes) {
    const Ref<Controller> keyboard = Input()->keyboard();
    keyboard->SetButton(static_cast<int>(KeyCode::D), direction > 0);
    keyboard->SetButton(static_cast<int>(KeyCode::A), direction < 0);
    keyboard->SetButton(static_cast<int>(KeyCode::J), strikes);
  }

  Play play;
  std::vector<std::string> steps;  // what has become of everybody in the last fight
};

TEST_F(Fights, AreWonByKeyPadAndTouch) {
  Begin();
  EXPECT_TRUE(Fight(&PlayKeys));

  const auto pad = MakeRef<Controller>();
  pad->identity.controllerType = ControllerType::Joystick;
  pad->elements = GamepadElements();
  Input()->Connect(pad);
  Begin();
  EXPECT_TRUE(Fight([&](int direction, bool strikes) {
    pad->SetAxis(pad->FindElement("Left Stick X")->id, static_cast<float>(direction));
    pad->SetButton(pad->FindElement("X")->id, strikes);
  }));

  Devices devices(Input());
  std::map<std::string, SDL_Event> fingers;  // by the buttons that they hold
  const auto touch = [&](const std::string& button, bool isDown) {
    if (isDown == fingers.contains(button)) return;
    SDL_Event event = fingers[button];
    if (isDown) {
      const auto place = play.Script<Vector2>("require('autoplay').placeOf('Fight', 'Touch/" + button + "')");
      event.type = SDL_FINGERDOWN;
      event.tfinger.fingerId = button.front();
      event.tfinger.x = place.x / static_cast<float>(Screen::width());
      event.tfinger.y = 1 - place.y / static_cast<float>(Screen::height());
      fingers[button] = event;
    } else {
      event.type = SDL_FINGERUP;
      fingers.erase(button);
    }
    devices.Handle(event);
  };
  Begin();
  touch("Attack", true);  // shows the buttons
  MainLoop::Step(1.0 / 60);
  touch("Attack", false);
  EXPECT_TRUE(Fight([&](int direction, bool strikes) {
    touch("Right", direction > 0);
    touch("Left", direction < 0);
    touch("Attack", strikes);
  }));
}

// The player only waits.
TEST_F(Fights, ComeToThePlayer) {
  Begin();
  const float hp = play.Script<float>("CS.PvpDefine.GetFloatSafe(mode.hero.Attr.HP)");
  play.Until([&] { return play.Script<float>("CS.PvpDefine.GetFloatSafe(mode.hero.Attr.HP)") < hp; });
}

TEST_F(Fights, KeepTheHeroOnTheStage) {
  Begin();
  for (const int direction : {-1, 1}) {
    for (int frame = 0; frame < 900; ++frame) {
      PlayKeys(direction, false);
      MainLoop::Step(1.0 / 60);
      ASSERT_LT(std::abs(play.Script<float>("Number(mode.hero.Position.x)")), 20) << "the stage is 40 wide";
    }
  }
  PlayKeys(0, false);
}

TEST_F(Fights, ShowWhatIsLeftOfTheWave) {
  Begin();
  const auto bar = [&] {
    MainLoop::Step(1.0 / 60);
    return play.Script<float>("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Enemy/Bar').GetComponent(CS.Slider).value");
  };
  EXPECT_FLOAT_EQ(bar(), 1);
  play.Script("mode.die(mode.monsters[0])");
  EXPECT_FLOAT_EQ(bar(), 0.5f);
}

TEST_F(Fights, AreEnteredOnceByTwoTaps) {
  play.Until([&] { return Play::TopWindow() == "Lobby"; });
  play.Script("{const {tap} = require('autoplay'); tap('Lobby', 'Menu/Fight'); tap('Lobby', 'Menu/Fight')}");
  play.log.clear();
  play.Until([&] { return Play::TopWindow() == "Fight"; });
  for (int frame = 0; frame < 300; ++frame) MainLoop::Step(1.0 / 60);
  const size_t first = play.log.find("Scene: SceneFight");
  EXPECT_NE(first, play.log.npos);
  EXPECT_EQ(play.log.find("Scene: SceneFight", first + 1), play.log.npos);
}

TEST_F(Fights, GoTheSameWayWithTheSameSeed) {
  play.Script("Math.random = () => 0.5");
  Begin();
  EXPECT_TRUE(Fight(&PlayKeys));
  const std::vector<std::string> first = steps;
  EXPECT_GT(first.size(), 20u);
  Begin();
  EXPECT_TRUE(Fight(&PlayKeys));
  EXPECT_EQ(steps, first);
}

TEST_F(Fights, AreLostByWhoWaitsForABite) {
  Begin();
  play.Script("mode.hero.Attr.SetHP(1)");
  EXPECT_FALSE(Fight(&PlayKeys, [&] { return play.Script<bool>("mode.monsters.every(monster => monster.Attr.IsHpMax)"); }));
  Begin();
  EXPECT_TRUE(Fight(&PlayKeys));
}

}  // namespace
}  // namespace zarn
