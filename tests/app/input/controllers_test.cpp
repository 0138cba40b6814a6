/*
 * Checks which player gets a device, which of its maps are active, and how the settings kept for a
 * device stay separate for each player. It then follows input to the groups of the interface, of
 * which one at a time is served, beside the actors and not instead of them. The last tests need no
 * input manager: they look at parsing names, at blocking directions and at finding entries for
 * virtual controls.
 */
#include "app/input/exclude_input_direction.h"
#include "app/input/input_cmd_enum_helper.h"
#include "app/input/manager_fixture.h"
#include "app/input/plexin_extensions.h"
#include "app/input/virtual_control_configs.h"

namespace zarn {
namespace {

using Plexin::ControllerType;

TEST_F(InputManagers, GiveNewPadsToTheFirstPlayer) {
  manager->PlayerList[1]->isPlaying = true;
  manager->OnControllerConnectedEvent.Add([](ControllerType type) { Bench::Note("+" + EnumName(type)); });
  manager->OnControllerDisconnectedEvent.Add([](ControllerType type) { Bench::Note("-" + EnumName(type)); });
  const auto pad = PlugIn();
  const auto player = manager->PlayerList[0];
  EXPECT_TRUE(player->Holds(pad));
  EXPECT_TRUE(player->GetMap(pad, 0, 1)) << "without combo mode";
  EXPECT_EQ(PlexinExtensions::GetControllerMap(player, pad), player->GetMap(pad, 0, 1));
  manager->ControllerExtensionStore->GetControllerExtension(0, pad->identity, true)->comboMode = true;
  manager->UpdateLayout(player, pad);
  // Combo mode exchanges the map of layout 1 for that of layout 0; the two aren't active together.
  EXPECT_FALSE(player->GetMap(pad, 0, 1));
  EXPECT_EQ(PlexinExtensions::GetControllerMap(player, pad), player->GetMap(pad, 0, 0));
  package->Disconnect(pad);
  EXPECT_EQ(Bench::TakeNotes(), "+Joystick -Joystick");
}

TEST_F(InputManagers, SwitchMapsOnAndOff) {
  const auto click = [&] {
    package->mouse()->SetButton(static_cast<int>(Plexin::MouseElement::Left), true);
    const std::string seen = Frame();
    package->mouse()->SetButton(static_cast<int>(Plexin::MouseElement::Left), false);
    Frame();
    return seen;
  };
  EXPECT_EQ(click(), "") << "phones have no mouse";
  // The second player alone may act now, so the first one's J is silent. It stays down, and is
  // told as a press as soon as the reset gives everybody their maps back. The reset also brings in
  // the mouse, which did nothing before.
  manager->SetExclusivePlayer(1);
  EXPECT_EQ(Push(KeyCode::J), "");
  manager->ResetExclusivePlayer();
  EXPECT_EQ(Frame(), "Attack+");
  Push(KeyCode::J, false);
  EXPECT_EQ(click(), "Attack+");
}

TEST_F(InputManagers, RestoreDefaultBindings) {
  const auto player = manager->PlayerList[0];
  player->GetMap(package->keyboard(), 0, 0)->bindings.clear();
  EXPECT_EQ(Push(KeyCode::J), "");
  manager->RestoreAllControllerSettings();
  EXPECT_EQ(Frame(), "Attack+");
  EXPECT_FALSE(manager->IsSettingsIncompatible());
}

TEST_F(InputManagers, KeepExtensionsApart) {
  auto& store = *manager->ControllerExtensionStore;
  const auto pad = PlugIn(), other = PlugIn();
  EXPECT_FALSE(store.GetAllControllerExtensions(1));
  // Without the last argument the store returns settings but keeps no copy for this player, so the
  // count stays 0. With it, the player gets a copy of his own, and changing that leaves the shared
  // settings and the other pad as they were.
  const auto shared = store.GetControllerExtension(1, pad->identity);
  EXPECT_EQ(store.GetAllControllerExtensions(1)->Count(), 0);
  const auto own = store.GetControllerExtension(1, pad->identity, true);
  EXPECT_EQ(own->controllerId, pad->id());
  EXPECT_TRUE(own->IsCombinable(Action::Jump) && own->GetCombined(Action::Jump) && !own->GetCombined(Action::Attack));
  own->SetCombined(Action::Attack, true);
  // Skill isn't in the list of the configuration, so setting it doesn't make it combinable.
  own->SetCombined(Action::Skill, true);
  EXPECT_FALSE(own->IsCombinable(Action::Skill));
  EXPECT_FALSE(shared->GetCombined(Action::Attack));
  EXPECT_FALSE(store.GetControllerExtension(1, other->identity)->GetCombined(Action::Attack));
  store.LoadDefaultControllerExtension(1, pad->identity);
  EXPECT_FALSE(store.GetControllerExtension(1, pad->identity)->GetCombined(Action::Attack));
  EXPECT_FALSE(store.GetControllerExtension(1, package->keyboard()->identity, true)) << "it has no default";
}

TEST_F(InputManagers, SeeRealPadsOnly) {
  // The name is changed after the pad was connected, and it is still left out. Index 0 then means
  // the first pad that counts, here the second one plugged in.
  PlugIn()->hardwareName = "uinput-made-up";
  const auto pad = PlugIn();
  EXPECT_EQ(PlexinExtensions::ValidJoystickCount(package->controllers()), 1);
  EXPECT_EQ(PlexinExtensions::GetValidJoystick(manager->PlayerList[0]->controllers(), 0), pad);
  EXPECT_FALSE(PlexinExtensions::GetValidJoystick(manager->PlayerList[0]->controllers(), 1));
}

// Writes down what the manager passes to a group, such as "menu:0,9+" for player 0 pressing action
// 9. A "!" at the end marks input that should only update the status.
class Group : public Component, public IInputGroup {
 public:
  int32_t order = 0;

  void HandleButtonAction(int32_t player, int32_t action, bool isPressed, bool updateStatusOnly) override {
    Bench::Note(name() + ":" + std::to_string(player) + "," + std::to_string(action) + (isPressed ? "+" : "-") +
                (updateStatusOnly ? "!" : ""));
  }
  void HandleAxisAction(const OrderedMap<int32_t, float>& one, const OrderedMap<int32_t, float>& other, bool) override {
    x = one.at(0);
    guestX = other.at(0);
  }
  void ProcessNavigation(bool) override { ++navigations; }
  void ResetActionStatus() override { Bench::Note(name() + ":reset"); }
  // The cast relies on all groups in these tests being of this class.
  int32_t CompareTo(const IInputGroup& other) const override { return order - static_cast<const Group&>(other).order; }

  float x = 0, guestX = 0;
  int navigations = 0;
};

TEST_F(InputManagers, ServeTheLastGroupOfTheInterface) {
  const auto add = [&](const char* name, int32_t order) {
    const auto group = GameObject::Create(name)->AddComponent<Group>();
    group->order = order;
    manager->RegisterInputGroup(group);
    return group;
  };
  const auto menu = add("menu", 5);
  add("hud", 1);
  Press(KeyCode::D);
  EXPECT_EQ(Push(KeyCode::Return), "Move(1,0) menu:0,9+");
  EXPECT_EQ(menu->x, 1);
  EXPECT_EQ(menu->navigations, 1);
  const auto dialog = add("dialog", 9);
  manager->SetUIActionLock(LockFlag::Cinema, true);
  // The dialog has the greater order and takes over from the menu, which is reset. The release
  // goes to the dialog although the menu saw the press, and the lock of the interface turns it
  // into a mere update of the status.
  EXPECT_EQ(Push(KeyCode::Return, false), "menu:reset dialog:0,9-!");
  manager->UnregisterInputGroup(dialog);
  EXPECT_EQ(Push(KeyCode::Return), "menu:0,9+!");
  // A group that is destroyed without being unregistered must drop out too, so the next one is
  // served.
  NamedObject::DestroyImmediate(&menu->gameObject());
  EXPECT_EQ(Push(KeyCode::Return, false), "hud:0,9-!");
}

TEST_F(InputManagers, ForgetWhatAGuestHeldWhenHeLeft) {
  const auto menu = GameObject::Create("menu")->AddComponent<Group>();
  manager->RegisterInputGroup(menu);
  const Ref<Plexin::Player> guest = manager->PlayerList[1];
  guest->isPlaying = true;
  package->Assign(guest, package->keyboard());
  Press(KeyCode::D);
  Press(KeyCode::Return);
  EXPECT_EQ(Push(KeyCode::J), "2:Move(1,0) 2:Attack+ menu:1,9+");
  EXPECT_EQ(menu->guestX, 1);
  guest->isPlaying = false;
  for (const KeyCode key : {KeyCode::D, KeyCode::Return, KeyCode::J}) Press(key, false);
  // The guest stops playing and the keys come up before the same frame. His move, his attack and
  // the button of the menu must still end, or they would stay held for good.
  EXPECT_EQ(Frame(), "2:Move(0,0) 2:Attack- menu:1,9-");
  EXPECT_EQ(menu->guestX, 0);
}

TEST(InputNames, AreTakenAsTheyAre) {
  InputCmd command = InputCmd::Attack;
  EXPECT_TRUE(InputCmdEnumHelper::TryParse("Jump", command));
  EXPECT_EQ(command, InputCmd::Jump);
  EXPECT_FALSE(InputCmdEnumHelper::TryParse("jump", command));
  // A failed parse overwrites the earlier result with None, so callers can't keep a default in it.
  EXPECT_EQ(command, InputCmd::None);
}

TEST(ExcludedDirections, ClearWhatPointsThere) {
  Bench bench;
  const auto guard = GameObject::Create()->AddComponent<ExcludeInputDirection>();
  struct Case {
    ExcludeDir excluded;
    Vector2 direction;
    bool expected;
  };
  const ExcludeDir upLeft = ExcludeDir::Up | ExcludeDir::Left;
  // Right is refused when the horizontal part is at least as strong as shown by (1,0.9), while
  // (1,1.2) leans more upwards and passes. Standing still is refused too when Down is excluded. A
  // refused direction is set to zero in the caller's variable.
  for (const Case& one : {Case{ExcludeDir::None, {0, 0}, true},
                          {upLeft, {-1, 0}, true},
                          {upLeft, {0.3f, 1}, false},
                          {ExcludeDir::Right, {1, 1.2f}, true},
                          {ExcludeDir::Right, {1, 0.9f}, false},
                          {ExcludeDir::Down, {0, 0}, false}}) {
    guard->exlucdeDir = one.excluded;
    Vector2 direction = one.direction;
    EXPECT_EQ(guard->CheckCanMove(direction), one.expected) << one.direction.x << " " << one.direction.y;
    EXPECT_EQ(direction, one.expected ? one.direction : Vector2());
  }
  guard->LockDir(upLeft);
  guard->ReleaseDir(ExcludeDir::Up | ExcludeDir::Down);
  EXPECT_EQ(guard->exlucdeDir, ExcludeDir::Left);
}

TEST(VirtualControls, FindTheFirstEntry) {
  ActorVirtualButtonConfig::PotentialEntry potential{._1 = 4, ._3 = 9};
  // The gap at _2 is skipped, but a zero in _1 empties the whole list, even with 9 still in _3.
  EXPECT_EQ(potential.potentials(), (List<uint32_t>{4, 9}));
  potential._1 = 0;
  EXPECT_EQ(potential.potentials(), List<uint32_t>());
  ActorVirtualDPadConfig pads;
  // Actor 3 is entered twice. The first entry wins, otherwise the list would be empty and hold no
  // "hang".
  pads.actorEntries = {{3, {{.actions = "climb|hang"}}}, {3, {}}};
  const auto entries = pads.GetDPadEntries(3);
  ASSERT_TRUE(entries);
  EXPECT_TRUE((*entries)[0].ContainsAction("hang"));
  EXPECT_FALSE((*entries)[0].ContainsAction("Hang"));
  EXPECT_FALSE(pads.GetDPadEntries(4));
}

}  // namespace
}  // namespace zarn
