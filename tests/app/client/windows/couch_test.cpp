#include "app/client/play.h"
#include "engine/input/package.h"
#include "engine/input/standard_elements.h"

// Two players at one screen.
namespace zarn {
namespace {

using Plexin::Controller;

class Couch : public testing::Test {
 protected:
  static Ref<Controller> PlugIn(const char* name) {
    const auto pad = MakeRef<Controller>();
    pad->identity.controllerType = Plexin::ControllerType::Joystick;
    pad->name = name;
    pad->elements = Plexin::GamepadElements();
    Plexin::Package::Instance()->Connect(pad);
    return pad;
  }
  static void Frames(int count) {
    for (; count > 0; --count) MainLoop::Step(1.0 / 60);
  }
  static void Press(const Ref<Controller>& pad, const char* button) {
    for (const bool isDown : {true, false}) {
      pad->SetButton(pad->FindElement(button)->id, isDown);
      Frames(3);
    }
  }
  static void Push(const Ref<Controller>& pad, float direction) { pad->SetAxis(pad->FindElement("Left Stick X")->id, direction); }
  float PlaceOf(const char* hero) { return play.Script<float>(std::string("Number(require('lib/fight').mode.") + hero + ".Position.x)"); }
  void Open(const char* window) {
    play.Until([&] { return Play::TopWindow() == window; });
    Frames(10);
  }

  Play play;
};

TEST_F(Couch, TwoControllersMoveTwoHeroes) {
  play.Tap("Login", "Start");
  Open("Lobby");
  const Ref<Controller> first = PlugIn("First");
  play.Tap("Lobby", "Menu/Together");
  play.Tap("Together", "Panel/Ask/Here");
  Open("ControllerBinding");
  const Ref<Controller> second = PlugIn("Second");  // late, but not too late
  for (const Ref<Controller>& pad : {second, first}) {
    Press(pad, "X");
    Press(pad, "A");
  }
  Frames(30);
  Press(first, "A");  // begins
  Open("Fight");
  EXPECT_TRUE(play.Script<bool>("CS.BattleBase.Cur.IsLocalCoopMode"));
  const float hero = PlaceOf("hero"), partner = PlaceOf("partner");
  Push(second, 1);
  Push(first, -1);
  Frames(20);
  EXPECT_GT(PlaceOf("hero"), hero + 1) << "who was first to take a controller";
  EXPECT_LT(PlaceOf("partner"), partner - 1);

  // The game waits for a controller that was pulled out, and gives it back to its player.
  Plexin::Package::Instance()->Disconnect(first);
  Open("Pause");
  const Ref<Controller> again = PlugIn("First");
  play.Tap("Pause", "Panel/Resume");
  Frames(30);
  const float before = PlaceOf("partner");
  Push(again, 1);
  Frames(20);
  EXPECT_GT(PlaceOf("partner"), before + 1);

  // One goes on while the other lies on the ground, and helps him up by beating the wave.
  Push(second, 0);
  Push(again, 0);
  play.Script("mode = require('lib/fight').mode; mode.partner.Attr.SetHP(0)");
  Frames(60);
  EXPECT_FALSE(play.Script<bool>("Boolean(mode.isOver)"));
  play.Script("mode.battle.KillAllEnemyPlayers(true)");
  play.Until([&] { return play.Script<bool>("mode.wave === 2"); });
  EXPECT_FALSE(play.Script<bool>("mode.partner.Attr.IsHPZero"));
  play.Script("mode.team.forEach(hero => hero.Attr.SetHP(0))");
  play.Tap("Result", "Panel/Lobby");
  Open("Lobby");
  EXPECT_EQ(Plexin::Package::Instance()->players()[0]->controllers().Count(), 4) << "all are the first player's again";
}

}  // namespace
}  // namespace zarn
