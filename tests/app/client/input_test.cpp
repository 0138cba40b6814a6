/*
 * Checks how buttons and axes of keyboard, mouse and pad become commands. The first two tests run
 * the whole client and collect events in the script string pressed, while the last one listens to
 * CommandManager in C++ and drives a single input component by hand. Button states are set on a
 * controller and take effect when a frame is stepped, so each change is followed by a step before
 * anything is expected.
 */
#include <algorithm>

#include "app/client/play.h"
#include "engine/core/format.h"
#include "engine/input/package.h"
#include "host/commands/pc_keyboard_input.h"

namespace zarn {
namespace {

TEST(Client, TakesCommandsFromKeyboardAndMouse) {
  Play play;
  play.Until([] { return Play::TopWindow() == "Login"; });  // input is locked while a window is loading
  // Both listeners append to one string, which this test never empties, so a later expectation
  // repeats the earlier events in front.
  play.Script(R"(
    pressed = '';
    const input = CS.GameInputManager.Instance;
    input.EventActorCmdChanged.add((player, command, isDown, direction) => pressed += `${player}:${command}:${isDown} `);
    input.EventActorDirChanged.add((player, command, direction) => pressed += `${player}:${command}:${CS.PvpDefine.GetFloatSafe(direction.x)} `))");
  const Ref<Plexin::Controller> keyboard = Plexin::Package::Instance()->keyboard();
  keyboard->SetButton(static_cast<int>(Plexin::KeyCode::J), true);
  keyboard->SetButton(static_cast<int>(Plexin::KeyCode::A), true);
  MainLoop::Step(1.0 / 60);
  // The direction event comes first although J was set before A: player 0, command 15, x of -1,
  // then command 1 going down.
  EXPECT_EQ(play.Script<std::string>("pressed"), "0:15:-1 0:1:true ");
  const auto isAttacking = [&] {
    return play.Script<bool>("CS.Plexin.Package.Instance().GetPlayer(0).GetButton(CS.PlexinConsts.Action.Attack)");
  };
  EXPECT_TRUE(isAttacking());
  keyboard->SetButton(static_cast<int>(Plexin::KeyCode::J), false);
  MainLoop::Step(1.0 / 60);
  EXPECT_FALSE(isAttacking());
  // Both keys change within one frame, so the direction goes from -1 straight to 1 with no event
  // for a stop between.
  keyboard->SetButton(static_cast<int>(Plexin::KeyCode::A), false);
  keyboard->SetButton(static_cast<int>(Plexin::KeyCode::RightArrow), true);
  MainLoop::Step(1.0 / 60);
  EXPECT_EQ(play.Script<std::string>("pressed"), "0:15:-1 0:1:true 0:1:false 0:15:1 ") << "arrows walk, too";
  const Ref<Plexin::Controller> mouse = Plexin::Package::Instance()->mouse();
  // J is up by now, so the mouse alone accounts for the attack.
  mouse->SetButton(mouse->FindElement("Left Mouse Button")->id, true);
  MainLoop::Step(1.0 / 60);
  EXPECT_TRUE(isAttacking());
}

TEST(Client, CombinesButtonsOfAPad) {
  Play play;
  play.Tap("Login", "Start");
  const Ref<Plexin::Controller> pad = Play::ConnectPad();
  play.Tap("Lobby", "Menu/Settings");
  play.Tap("Settings", "Panel/Controls/Choice");
  play.Tap("Controls", "Panel/PadTab");
  play.Tap("Controls", "Panel/List/Pad/PadPage/Modes/Combo");
  play.Tap("Controls", "Back");
  play.Tap("Settings", "Back");
  play.Enter("Menu/Fight");
  play.Script(
      "pressed = ''; CS.GameInputManager.Instance.EventActorCmdChanged.add((player, command, isDown) => pressed += "
      "`${command}:${isDown} `)");
  // The trigger gets a frame of its own before X is pressed, so it already counts as held. The
  // script returns what was gathered and empties the string, which keeps the two calls apart.
  const auto pressed = [&](float trigger) {
    pad->SetAxis(pad->FindElement("Right Trigger")->id, trigger);
    Play::Step();
    Play::Press(pad, pad->FindElement("X")->id);
    return play.Script<std::string>("{const all = pressed; pressed = ''; all}");
  };
  EXPECT_EQ(pressed(0), "1:true 1:false ");
  EXPECT_EQ(pressed(1), "3:true 3:false ");
}

// What a script that wants it makes of the keyboard.
TEST(Client, MakesCommandsOfButtonsAndAxes) {
  Play play;
  play.Reach("SceneLogin");
  const auto commands = CommandManager::Instance();
  std::string heard;
  commands->InputPressStateChanged.Add([&](InputCmd command, bool pressed, Vector2 direction) {
    heard += Format("{0}{1}:{2} ", pressed ? "+" : "-", static_cast<int>(command), direction.x);
  });
  const Ptr<GameObject> object = GameObject::Create("Keyboard", &commands->transform());
  // Inactive while CmdMapList is filled, so the component becomes active with its map in place.
  object->SetActive(false);
  const auto input = object->AddComponent<PCKeyboardInput>();
  input->CmdMapList = {{"Skill", InputCmd::Skill}};
  object->SetActive(true);

  using Plexin::KeyCode;
  // Sets all four keys each time, so whatever is not in held is released; KeyCode::None matches
  // none of them and thus means no key.
  const auto step = [&](std::initializer_list<KeyCode> held, int frames = 1) {
    const Ref<Plexin::Controller> keyboard = Plexin::Package::Instance()->keyboard();
    for (const KeyCode key : {KeyCode::A, KeyCode::D, KeyCode::W, KeyCode::U}) {
      keyboard->SetButton(static_cast<int>(key), std::find(held.begin(), held.end(), key) != held.end());
    }
    for (int i = 0; i < frames; ++i) {
      MainLoop::Step(1.0 / 60);
      input->doMove();
      input->doSkills();
    }
  };
  // In the first case D is down for one frame, up for five and down again, which gives +55:1,
  // command 55 pressed with x of 1. The same with a pause of 30 gives nothing.
  const struct {
    const char* what;
    KeyCode first, between, second;
    int pause;
    const char* heard;
  } cases[] = {
      {"twice the same way", KeyCode::D, KeyCode::None, KeyCode::D, 5, "+55:1 "},
      {"there and back", KeyCode::D, KeyCode::None, KeyCode::A, 5, ""},
      {"with a jump between", KeyCode::D, KeyCode::W, KeyCode::D, 5, ""},
      {"too slowly", KeyCode::D, KeyCode::None, KeyCode::D, 30, ""},
      {"a button", KeyCode::U, KeyCode::None, KeyCode::None, 1, "+3:0 -3:0 "},
  };
  for (const auto& c : cases) {
    // 30 idle frames, the pause that counts as too slow, keep the last press of one case from
    // pairing with the first of the next. Clearing afterwards also drops late releases.
    step({}, 30);
    heard.clear();
    step({c.first});
    step({c.between}, c.pause);
    step({c.second});
    EXPECT_EQ(heard, c.heard) << c.what;
  }
}

}  // namespace
}  // namespace zarn
