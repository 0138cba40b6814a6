/*
 * Follows the state around the commands: locks, the device in use, the player who acted last and
 * the cursor. The tests subscribe to the manager's events, which add their notes to those of the
 * fixture, so one text shows both a change of state and what it did to the actors. Locks act at
 * once, while devices and the cursor are looked at when a frame runs.
 */
#include "app/input/manager_fixture.h"
#include "engine/input/cursor.h"
#include "engine/input/touches.h"

namespace zarn {
namespace {

using Source = GameInputManager::EInputSource;

class InputStatus : public InputManagers {
 protected:
  InputStatus() {
    manager->OnActorLockFlagChange.Add(
        [](LockFlag flags) { Bench::Note("actor" + std::to_string(static_cast<int>(flags))); });
    manager->OnUILockFlagChange.Add([](LockFlag flags) { Bench::Note("ui" + std::to_string(static_cast<int>(flags))); });
  }
  // Touches are kept statically; a finger left down would reach into the next test.
  ~InputStatus() override { Plexin::Touches::Clear(); }
};

TEST_F(InputStatus, LocksReleaseWhatIsHeld) {
  Press(KeyCode::D);
  Push(KeyCode::J);
  manager->SetActorActionLock(LockFlag::Cinema, true);
  // What is held is released first and the new flags are told after it, all without a frame. Flags
  // add up: Cinema is 64 and Dialog 128, so both together give 192.
  EXPECT_EQ(Bench::TakeNotes(), "Attack- Move(0,0) actor64");
  manager->SetActorActionLock(LockFlag::Dialog, true);
  EXPECT_EQ(Bench::TakeNotes(), "actor192");
  Press(KeyCode::K);
  EXPECT_EQ(Frame(2), "");
  manager->SetActorActionLock(LockFlag::Cinema, false);
  manager->SetActorActionLock(LockFlag::Dialog, false);
  // Taking away a flag that isn't set tells nobody, hence only two notes for three calls.
  manager->SetActorActionLock(LockFlag::Dialog, false);
  EXPECT_EQ(Bench::TakeNotes(), "actor128 actor0");
  EXPECT_EQ(Frame(2), "Move(1,0)") << "buttons must be pressed again, the stick goes on";
  Push(KeyCode::J, false);
  EXPECT_EQ(Push(KeyCode::J), "Attack+");
  MainLoop::Step(0);
  manager->OnApplicationFocus(false);
  EXPECT_EQ(Bench::TakeNotes(), "Attack- Move(0,0)");
}

TEST_F(InputStatus, LocksOfActorsAndInterfaceAreApart) {
  manager->SetUIActionLock(LockFlag::ScriptRequire, true);
  EXPECT_TRUE(manager->UIActionLock());
  EXPECT_FALSE(manager->ActorActionLock());
  EXPECT_EQ(Push(KeyCode::J), "ui2 Attack+");
  // Asking for None is true while no lock is set.
  EXPECT_TRUE(manager->GetActorActionLockFlag(LockFlag::None));
  EXPECT_FALSE(manager->GetActorActionLockFlag(LockFlag::ScriptRequire));
  EXPECT_FALSE(manager->GetAllActionLockFlag(LockFlag::ScriptRequire));
  manager->SetAllActionLock(LockFlag::ScriptRequire, true);
  EXPECT_TRUE(manager->GetAllActionLockFlag(LockFlag::ScriptRequire));
  Bench::TakeNotes();
  manager->CleanLock(true, true, true);
  EXPECT_EQ(Bench::TakeNotes(), "actor0 ui0");
}

TEST(InputLockOfTheFramework, CountsForBoth) {
  // It must be there before the manager starts.
  const auto base = GameObject::Create()->AddComponent<Moxa::Input::InputManager>();
  // The fixture is made inside the test and not by TEST_F, which would start the manager before
  // the lock of the framework exists. The empty TestBody makes the class complete, and the using
  // lines open its protected members.
  struct Started : InputManagers {
    void TestBody() override {}
    using InputManagers::manager;
    using InputManagers::Push;
  } started;
  started.Push(KeyCode::J);
  started.manager->OnUILockFlagChange.Add([](LockFlag) { Bench::Note("ui"); });
  started.manager->OnActorLockFlagChange.Add(
      [](LockFlag flags) { Bench::Note("actor" + std::to_string(static_cast<int>(flags))); });
  base->SetLockFlag(LockFlag::NetworkLoading, true);
  // Setting the same flag again makes no second note. Later the manager's own flag joins it: 4 and
  // 64 give 68.
  base->SetLockFlag(LockFlag::NetworkLoading, true);
  EXPECT_EQ(Bench::TakeNotes(), "ui Attack- actor4");
  started.manager->SetActorActionLock(LockFlag::Cinema, true);
  EXPECT_EQ(Bench::TakeNotes(), "actor68");
}

TEST_F(InputStatus, KnowsWhatIsUsed) {
  manager->OnInputSourceChanged.Add([](Source source) { Bench::Note("=" + EnumName(source)); });
  manager->OnPlayerInputSourceChanged.Add(
      [](int32_t player, Source source) { Bench::Note(std::to_string(player) + EnumName(source)); });
  manager->OnActiveControllerChanged.Add(
      [](Ptr<Plexin::Player>, Ptr<Plexin::Controller> one) { Bench::Note("active:" + one->name); });
  const auto pad = PlugIn();
  // Returns the notes of the press alone; those of the release are dropped. The elements used here
  // give the actors no command, so only changes of the source are seen.
  const auto use = [&](Ref<Plexin::Controller> device, int element) {
    device->SetButton(element, true);
    const std::string seen = Frame();
    device->SetButton(element, false);
    Frame();
    return seen;
  };
  const int enter = static_cast<int>(KeyCode::Return), click = static_cast<int>(Plexin::MouseElement::Middle), guide = 11;
  EXPECT_EQ(use(package->keyboard(), enter), "active:Keyboard 0Keyboard =Keyboard");
  EXPECT_EQ(use(package->mouse(), click), "0Mouse =Mouse") << "keyboard and mouse belong together";
  EXPECT_EQ(use(pad, guide), "active:Pad 0Joystick =Joystick");
  EXPECT_EQ(use(package->keyboard(), enter), "active:Keyboard 0Keyboard =Keyboard");

  Plexin::Touches::Press(5, {});
  EXPECT_EQ(Frame(), "=TouchScreen");
  // While a finger is down, the pad can't take over the general source. The player's own source
  // and the active pad do change meanwhile, which is why the last use tells just "=Joystick".
  use(pad, guide);
  EXPECT_EQ(manager->InputSource(), Source::TouchScreen);
  Plexin::Touches::Release(5);
  Bench::TakeNotes();
  EXPECT_EQ(use(pad, guide), "=Joystick");

  Moxa::Criteria::UseMobileUI = false;
  use(package->mouse(), click);
  // The flag is shared by the whole program, so it is set back at once. The source found while it
  // was off remains: the mouse counts as Keyboard in general, but as Mouse for the player.
  Moxa::Criteria::UseMobileUI = true;
  EXPECT_EQ(manager->InputSource(), Source::Keyboard);
  EXPECT_EQ(manager->GetPlayerInputSource(0), Source::Mouse);
  EXPECT_EQ(manager->GetPlayerInputSource(2), Source::Default);
  EXPECT_EQ(manager->GetLastActiveControllerType(), Plexin::ControllerType::Mouse);
}

TEST_F(InputStatus, KnowsWhoPlayedLast) {
  manager->OnLastActivePlayerChanged.Add([](Ptr<Plexin::Player> player) { Bench::Note(player->name); });
  const auto pad = PlugIn();
  package->Assign(manager->PlayerList[1], pad);
  Set(pad, "A", true);
  EXPECT_EQ(Frame(), "P2");
  EXPECT_EQ(Push(KeyCode::Return), "P1");
  Set(pad, "A", false);
  // Letting go of a button counts as activity just as pressing it does.
  EXPECT_EQ(Frame(), "P2");
}

TEST_F(InputStatus, HidesACursorThatNobodyMoves) {
  manager->m_autoHideCursorTime = 0.5f;
  manager->OnCursorVisibleChange.Add([](bool isVisible) { Bench::Note(isVisible ? "seen" : "hidden"); });
  const auto moveMouse = [&] {
    package->mouse()->MoveAxis(0, 1);
    return Frame(2);
  };
  EXPECT_EQ(Frame(30), "hidden");
  EXPECT_FALSE(Plexin::Cursor::visible());
  EXPECT_EQ(moveMouse(), "seen");
  manager->HideCursorOnce();
  // Three frames are far too few for the automatic hiding, so this comes from the single request.
  EXPECT_EQ(Frame(3), "hidden");
  EXPECT_EQ(moveMouse(), "seen");
  const auto pad = PlugIn();
  Set(pad, "A", true);
  EXPECT_EQ(Frame(), "hidden");
  manager->SetAutoHideCursor(false);
  EXPECT_EQ(Frame(3), "") << "as it was, while the mouse rests";
  EXPECT_EQ(moveMouse(), "seen");

  manager->InputSettings->SetHideCursorWhenFight(true);
  manager->SetIsInBattle(true);
  EXPECT_EQ(Frame(), "hidden");
  // In battle the cursor shows only as long as the key is held, but a lock on the actors lets the
  // mouse bring it back.
  EXPECT_EQ(Push(KeyCode::LeftAlt), "seen");
  EXPECT_EQ(Push(KeyCode::LeftAlt, false), "hidden");
  manager->SetActorActionLock(LockFlag::Cinema, true);
  EXPECT_EQ(moveMouse(), "actor64 seen");
  Plexin::Cursor::SetVisible(true);
}

}  // namespace
}  // namespace zarn
