/*
 * Tests the way from raw device states through controller maps to the actions of players, and what
 * happens to it when pads come, go or change hands. Most tests write to a device, step the bench
 * and ask a player. Others follow the maps themselves: switched between layouts, saved to and
 * loaded from a store, or turned into text and back. The last two leave the fixture aside and
 * check the sample's own configuration and the names shown for keys.
 */
#include <fstream>
#include <sstream>

#include "engine/input/input_fixture.h"

namespace zarn::Plexin {
namespace {

TEST_F(Inputs, ChangeOnceAFrame) {
  Press(KeyCode::D);
  EXPECT_EQ(player->GetAxis(MoveX), 0);
  bench.Step();
  EXPECT_EQ(player->GetAxis(MoveX), 1);
  EXPECT_EQ(other->GetAxis(MoveX), 0);
  // D is still down, so its 1 and the -1 of A add up to 0. Letting go of D leaves the -1.
  Press(KeyCode::A);
  bench.Step();
  EXPECT_EQ(player->GetAxis(MoveX), 0) << "both ways at once";
  Press(KeyCode::D, false);
  bench.Step();
  EXPECT_EQ(player->GetAxis(MoveX), -1);
}

TEST_F(Inputs, HaveNames) {
  Press(KeyCode::A);
  Press(KeyCode::J);
  bench.Step();
  // The setup calls these actions MoveX and MoveY; "Horizontal" and "Vertical" are answered as
  // other names for them. Case matters, though: "attack" is unknown and throws.
  EXPECT_EQ(player->GetAxis("Horizontal"), -1);
  EXPECT_EQ(player->GetAxis("Vertical"), 0);
  EXPECT_TRUE(player->GetButtonDown("Attack"));
  EXPECT_THROW(player->GetButton("attack"), KeyNotFoundError);
}

TEST_F(Inputs, SeeEveryTapBetweenTwoFrames) {
  std::string seen;
  // Draws one character a frame: 'v' where the button goes down, '|' where it stays down, '.'
  // where it is up.
  auto watch = [&](int frames) {
    seen.clear();
    for (int i = 0; i < frames; ++i) {
      bench.Step();
      seen += player->GetButtonDown(Attack) ? 'v' : player->GetButton(Attack) ? '|' : '.';
    }
    return seen;
  };
  // Down and up again before any frame could look. The press still has to show for one frame, and
  // the release follows on the next.
  Press(KeyCode::J);
  Press(KeyCode::J, false);
  EXPECT_EQ(watch(3), "v..");
  for (int tap = 0; tap < 5; ++tap) {
    Press(KeyCode::J);
    Press(KeyCode::J, false);
  }
  EXPECT_EQ(watch(6), "v.v...") << "no more than two, or they would go on long after";
  for (int tap = 0; tap < 5; ++tap) {
    Press(KeyCode::J);
    Press(KeyCode::J, false);
  }
  // After five taps the key stays down: the first tap gives "v.", and the second press goes over
  // into the hold as "v||".
  Press(KeyCode::J);
  EXPECT_EQ(watch(5), "v.v||") << "what is held in the end is held";
  Press(KeyCode::J, false);
  const auto pad = PlugIn();
  // Lets the release of J through before the trigger is tapped.
  watch(1);
  pad->SetAxis(5, 1);
  pad->SetAxis(5, 0);
  bench.Step();
  EXPECT_TRUE(player->GetButtonDown(Jump)) << "a trigger can be tapped as well";
  bench.Step();
  EXPECT_FALSE(player->GetButton(Jump));
}

TEST_F(Inputs, IgnoreADriftingStick) {
  // D is held throughout, so the keyboard is the last active controller, and a drift that got
  // through would show both there and in MoveX.
  Press(KeyCode::D);
  bench.Step();
  const auto pad = PlugIn();
  for (float drift : {0.05f, -0.1f, 0.14f}) {
    pad->SetAxis(0, drift);
    bench.Step();
    EXPECT_EQ(pad->GetAxis(0), 0);
    EXPECT_EQ(player->GetAxis(MoveX), 1);
    EXPECT_EQ(player->lastActiveController(), package->keyboard());
    EXPECT_EQ(package->lastActiveController(), package->keyboard());
  }
  pad->SetAxis(0, -1);
  bench.Step();
  EXPECT_EQ(player->lastActiveController(), pad);
  EXPECT_EQ(player->lastActiveJoystick(), pad);
  // With a dead zone of 0 the value 0.25 comes through at its full size, and invert makes it
  // -0.25.
  pad->calibration.axes.push_back({.element = 1, .deadZone = 0, .invert = true});
  pad->SetAxis(1, 0.25f);
  bench.Step();
  EXPECT_FLOAT_EQ(player->GetAxis(MoveY), -0.25f);
}

TEST_F(Inputs, ReleaseWhatAPadHeldThatIsPulledOut) {
  const auto pad = PlugIn();
  pad->SetButton(Button(pad, "X"), true);
  pad->SetAxis(0, 1);
  bench.Step();
  EXPECT_TRUE(player->GetButton(Attack));
  package->ControllerPreDisconnect.Add([&](const ControllerArgs& args) {
    EXPECT_EQ(args.controllerId, pad->id());
    EXPECT_TRUE(player->Holds(pad) && player->GetMap(pad, 0, 0)) << "it can still be stored whole";
    Bench::Note("before");
  });
  package->ControllerDisconnected.Add([&](const ControllerArgs&) {
    EXPECT_FALSE(player->Holds(pad));
    Bench::Note("after");
  });
  package->Disconnect(pad);
  EXPECT_EQ(Bench::TakeNotes(), "before after");
  EXPECT_TRUE(player->GetButton(Attack)) << "a frame stays as it is";
  bench.Step();
  EXPECT_FALSE(player->GetButton(Attack));
  EXPECT_EQ(player->GetAxis(MoveX), 0);
  EXPECT_FALSE(player->lastActiveController());
  // A pad that is gone can still be written to and disconnected once more. The second Disconnect()
  // must not raise the event before disconnecting again, since its handler expects the player to
  // hold the pad.
  pad->SetButton(Button(pad, "X"), false);
  pad->SetMotor(0, 1);
  package->Disconnect(pad);
  // The same name does not bring back the old id: a pad plugged in anew is a new controller, and
  // the player gets it at once.
  const auto again = PlugIn();
  EXPECT_NE(again->id(), pad->id());
  EXPECT_TRUE(player->Holds(again));
}

TEST_F(Inputs, HoldNothingInTheBackground) {
  const auto pad = PlugIn();
  // Neither the key nor the stick is let go by the test, so only ReleaseAll() can bring both
  // actions back to rest.
  Press(KeyCode::J);
  pad->SetAxis(0, 1);
  bench.Step();
  package->ReleaseAll();
  bench.Step();
  EXPECT_FALSE(player->GetButton(Attack));
  EXPECT_EQ(player->GetAxis(MoveX), 0);
}

TEST_F(Inputs, MoveWithTheMouseAsFarAsItWent) {
  package->mouse()->MoveAxis(0, 3);
  package->mouse()->MoveAxis(0, 4);
  // Mouse moves add up within a frame, 3 + 4 = 7, and start from 0 on the next. A stick set by
  // SetAxis() keeps its value instead.
  bench.Step();
  EXPECT_EQ(player->GetAxis(LookX), 7);
  bench.Step();
  EXPECT_EQ(player->GetAxis(LookX), 0);
}

TEST_F(Inputs, WantTheModifierOfAKey) {
  Press(KeyCode::C);
  bench.Step();
  EXPECT_FALSE(player->GetButton(Confirm));
  // The modifier may come after the key: C is already down when Control completes the binding.
  Press(KeyCode::RightControl);
  bench.Step();
  EXPECT_TRUE(player->GetButton(Confirm));
}

TEST_F(Inputs, ComeFromButtonsOnTheScreen) {
  // Id 7 is what the test presses by, while the name "Punch" is what the setup's Custom map binds
  // to Attack. The player gets the controller without an Assign().
  const auto screen = package->CreateCustomController("Screen", {{7, "Punch"}});
  screen->SetButton(7, true);
  bench.Step();
  EXPECT_TRUE(player->GetButton(Attack));
  EXPECT_EQ(package->lastActiveController()->type(), ControllerType::Custom);
}

TEST_F(Inputs, BelongToTheSystemWhenNobodyHoldsThem) {
  const auto pad = PlugIn();
  int confirmed = 0;
  package->system()->AddButtonDownListener(Confirm, [&](const List<Ref<Controller>>& sources) {
    EXPECT_EQ(sources, List<Ref<Controller>>{pad});
    ++confirmed;
  });
  // A is bound to Confirm in the pad map of category 1. While the player holds the pad, the system
  // hears nothing of it.
  pad->SetButton(Button(pad, "A"), true);
  bench.Step(2);
  EXPECT_EQ(confirmed, 0);
  package->Unassign(player, pad);
  EXPECT_TRUE(package->system()->Holds(pad));
  // The button was held all along, but for the system it goes down only now. Two frames make one
  // call, as holding does not count again.
  bench.Step(2);
  EXPECT_EQ(confirmed, 1);
  package->Assign(other, pad);
  EXPECT_FALSE(package->system()->Holds(pad));
  package->Assign(player, pad, false);
  EXPECT_TRUE(other->Holds(pad) && player->Holds(pad)) << "two may share it";
  package->Assign(player, pad);
  EXPECT_FALSE(other->Holds(pad));
}

// A store that notes what it is asked and has one map.
struct Store : Object, IUserDataStore {
  void Save() override {}
  void SaveControllerData(int, ControllerType, int) override {}
  void SaveControllerData(ControllerType, int) override {}
  void SavePlayerData(int) override {}
  void SaveInputBehavior(int, int) override {}
  void Load() override {}
  void LoadControllerData(int, ControllerType, int) override {}
  void LoadControllerData(ControllerType, int) override {}
  void LoadPlayerData(int) override {}
  void LoadInputBehavior(int, int) override {}
  // Kept under the layout alone, which is enough for one player with one pad. As text it is a
  // copy, so later changes to the map do not reach it.
  void SaveControllerMap(int, const Ref<ControllerMap>& map) override {
    Bench::Note("save" + std::to_string(map->layoutId));
    stored[map->layoutId] = map->ToText();
  }
  // Null means that nothing was saved for this layout; the player then makes the default map. That
  // is how layout 1 comes into being the first time.
  Ref<ControllerMap> LoadControllerMap(int, const ControllerId&, int, int layout) override {
    Bench::Note("load" + std::to_string(layout));
    return stored.contains(layout) ? ControllerMap::FromText(ControllerType::Joystick, stored[layout]) : nullptr;
  }
  void OnInitialize() override { Bench::Note("init"); }
  void OnControllerConnected(const ControllerArgs& args) override {
    const auto pad = Package::Instance()->GetController(args.controllerType, args.controllerId);
    EXPECT_TRUE(Package::Instance()->players()[0]->Holds(pad)) << "the store saves who holds it";
    Bench::Note("connected");
  }
  void OnControllerPreDisconnect(const ControllerArgs&) override {}
  void OnControllerDisconnected(const ControllerArgs&) override {}
  std::map<int, std::string> stored;
};

TEST_F(Inputs, HaveOneLayoutAtATime) {
  Store store;
  package->SetStore(&store);
  const auto pad = PlugIn();
  EXPECT_EQ(Bench::TakeNotes(), "init connected");
  // Leaves just one rule set enabled, applies it, and answers which saves and loads this caused.
  auto choose = [&](const char* tag) {
    for (LayoutRuleSet& set : player->ruleSets) set.enabled = set.tag == tag;
    player->ApplyLayouts();
    return Bench::TakeNotes();
  };
  player->GetMap(pad, 0, 0)->bindings[2].elementId = Button(pad, "Y");  // somebody has changed it
  // Switched off before the change of layout, to see that a map which is loaded or made later is
  // off as well.
  player->SetMapsEnabled(false);
  EXPECT_EQ(choose("Dynamic"), "save0 load1");
  EXPECT_FALSE(player->GetMap(pad, 0, 0));
  EXPECT_FALSE(player->GetMap(pad, 0, 1)->enabled);
  player->SetMapsEnabled(true);
  // The layout is already in place, so the store is not asked again.
  EXPECT_EQ(choose("Dynamic"), "");
  // In layout 1 Attack is on B, so Y does nothing. Back in layout 0 the stored map returns with
  // the change to Y, and the button still held becomes Attack.
  pad->SetButton(Button(pad, "Y"), true);
  bench.Step();
  EXPECT_FALSE(player->GetButton(Attack));
  EXPECT_EQ(choose("Combo"), "save1 load0");
  bench.Step();
  EXPECT_TRUE(player->GetButton(Attack));
  // Drops the change: Attack is on X again, although the store still has the map with Y.
  player->LoadDefaultMaps(ControllerType::Joystick);
  EXPECT_EQ(player->GetMap(pad, 0, 0)->bindings[2].elementId, Button(pad, "X"));
  EXPECT_EQ(player->maps.Count(), 3) << "keyboard, mouse and one of the pad";
}

TEST_F(Inputs, TellPadsAgainBeforeTheyStopVibrating) {
  const auto pad = PlugIn();
  std::vector<float> levels;
  // Each call has to ask for more than 0.2 s, even the one that stops the motors. At 0.02 s a
  // frame, the next call can then come well before the last one runs out.
  pad->vibrate = [&](float left, float, float seconds) {
    EXPECT_GT(seconds, 0.2f);
    levels.push_back(left);
  };
  pad->SetMotor(0, 0.5f);
  bench.Step(50);  // a second
  EXPECT_GE(levels.size(), 5u);
  // Ends by itself after 0.1 s, which is 5 frames; 10 leave room to see the final call with level
  // 0.
  pad->SetMotor(0, 1, 0.1f);
  bench.Step(10);
  EXPECT_EQ(pad->GetMotor(0), 0);
  EXPECT_EQ(levels.back(), 0);
  const size_t count = levels.size();
  bench.Step(50);
  EXPECT_EQ(levels.size(), count) << "a silent one is left alone";
  // Motor 2 is not one that can be set: the call is ignored, and reading it gives 0.
  pad->SetMotor(2, 1);
  EXPECT_EQ(pad->GetMotor(2), 0);
}

TEST_F(Inputs, AreStoredAsText) {
  const auto pad = PlugIn();
  const auto map = player->GetMap(pad, 0, 0);
  const auto read = ControllerMap::FromText(ControllerType::Joystick, map->ToText());
  ASSERT_TRUE(read);
  EXPECT_EQ(read->bindings.Count(), map->bindings.Count());
  EXPECT_EQ(read->bindings[3].elementName, "Right Trigger");
  // Ids are not part of the text. The read map gets new ones, and yet both maps give the same
  // text.
  EXPECT_NE(read->bindings[3].id, map->bindings[3].id);
  EXPECT_EQ(read->ToText(), map->ToText());
  player->SetMapsEnabled(false);
  // Tied to the pad before AddMap(), which puts it in the place of the old map.
  read->controller = map->controller;
  player->AddMap(read);
  EXPECT_FALSE(player->GetMap(pad, 0, 0)->enabled) << "whoever has switched the old one off means this one, too";
  // From no text at all to JSON of the wrong shape, and at last a map for another type of
  // controller than the one asked for. Each gives null instead of throwing.
  for (const char* text : {"", "{", "[]", "5", R"({"bindings": 3})", R"({"controllerType": "Mouse"})"}) {
    EXPECT_FALSE(ControllerMap::FromText(ControllerType::Joystick, text)) << text;
  }
  Calibration calibration{{{.element = 3, .deadZone = 0.3f}}}, copy;
  EXPECT_TRUE(copy.ImportText(calibration.ToText()));
  EXPECT_EQ(copy.Of(3).deadZone, 0.3f);
  // A failed import leaves the calibration as it was, so the 0.3 read before is still there.
  EXPECT_FALSE(copy.ImportText("rubbish"));
  EXPECT_EQ(copy.Of(3).deadZone, 0.3f);
}

// Everything that the sample's bindings name is there.
TEST(SampleInput, FitsItsDevices) {
  Bench bench;
  std::ostringstream text;
  // The path starts at the working directory, so the test has to run where content/ lies. Unlike
  // the setup above, this file is parsed without the lenient mode.
  text << std::ifstream("content/Data/InputConfig.json").rdbuf();
  DataReader reader("InputConfig.json");
  const auto config = reader.Create<InputConfig>(Json::Parse(text.view()));
  reader.ThrowProblems();
  config->OnLoaded();
  std::string warnings;
  // Set before the package is made, so that what it logs while it builds its maps is caught, too.
  // The sink writes to a local string and has to be replaced before the test ends.
  const LogSink before = SetLogSink([&](LogLevel, std::string_view, std::string_view line) { warnings += line; });
  const auto package = MakeRef<Package>(config);
  const auto pad = MakeRef<Controller>();
  pad->identity.controllerType = ControllerType::Joystick;
  pad->elements = GamepadElements();
  package->Connect(pad);
  // Makes both layouts by hand, since a player has just one at a time and the bindings of the
  // other would go unchecked.
  for (int layout : {0, 1}) EXPECT_TRUE(package->MakeDefaultMap(*pad, 0, layout));
  SetLogSink(before);
  EXPECT_EQ(warnings, "");
}

TEST(KeyNames, AreForPeople) {
  EXPECT_EQ(KeyName(KeyCode::A), "A");
  EXPECT_EQ(KeyName(KeyCode::Slash), "/");
  EXPECT_EQ(KeyName(KeyCode::LeftShift), "Left Shift");
  EXPECT_EQ(KeyName(KeyCode::Keypad5), "Num 5");
  EXPECT_EQ(KeyName(KeyCode::F11), "F11");
  // Element 1 is the vertical axis of the left stick; its negative half has a name of its own.
  EXPECT_EQ(GamepadElements()[1].NameOf(AxisRange::Negative), "Left Stick Down");
  EXPECT_EQ(Guid::Parse("00112233-4455-6677-8899-aabbccddeeff").ToString(), "00112233-4455-6677-8899-aabbccddeeff");
}

}  // namespace
}  // namespace zarn::Plexin
