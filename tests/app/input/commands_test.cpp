/*
 * Changes keys, sticks, buttons or touch controls, lets a frame run and compares the notes of what
 * reached the actors or an online game. Reading the notes empties them, so an expectation covers
 * just what has happened since the last reading, in the order of the calls. All tests but the one
 * for OnlineCommands share the InputManagers fixture and its bindings. Where a test puts a local
 * object behind a static receiver or hook, that object gets the input in place of the usual
 * target.
 */
#include "app/input/command_receiver.h"
#include "app/input/input_hooks.h"
#include "app/input/manager_fixture.h"
#include "app/input/online_commands.h"
#include "app/input/virtual_control_configs.h"

namespace zarn {
namespace {

TEST_F(InputManagers, TellChangesOnly) {
  EXPECT_EQ(Push(KeyCode::J), "Attack+");
  EXPECT_EQ(Frame(3), "");
  EXPECT_NEAR(manager->GetCommandHoldTime(InputCmd::Attack), 0.06f, 1e-4f);
  Press(KeyCode::D);
  EXPECT_EQ(Push(KeyCode::J, false), "Move(1,0) Attack-");
  EXPECT_EQ(Frame(3), "");
  EXPECT_EQ(Push(KeyCode::D, false), "Move(0,0)");
  EXPECT_EQ(manager->GetCommandHoldTime(InputCmd::Attack), 0);
  EXPECT_EQ(manager->GetCommandHoldTime(InputCmd::Ultra), 0);
}

TEST_F(InputManagers, MakeStepsOfSticks) {
  const auto pad = PlugIn();
  pad->calibration.axes = {{.element = 0, .deadZone = 0}, {.element = 1, .deadZone = 0}};
  struct Case {
    float x, y;
    const char* expected;
  };
  // An axis counts as a full step only beyond one half: 0.51 gives 1, while 0.49 and exactly 0.5
  // give 0. The order of the cases matters, since only changes are told: 0.8 and -0.7 make (1,-1)
  // once more, hence no note.
  for (const Case& one :
       {Case{0.49f, 0.9f, "Move(0,1)"}, {0.51f, -0.51f, "Move(1,-1)"}, {0.8f, -0.7f, ""}, {0.5f, 0.5f, "Move(0,0)"}}) {
    pad->SetAxis(0, one.x);
    pad->SetAxis(1, one.y);
    EXPECT_EQ(Frame(), one.expected) << one.x << " " << one.y;
  }
}

TEST_F(InputManagers, DashAfterTwoPushesOneWay) {
  manager->InputSettings->SetDoubleMoveToDash(true);
  // The thirty frames at the start let an earlier push grow too old to count. Only the notes of
  // the second push are returned.
  const auto pushTwice = [&](KeyCode first, KeyCode second, int framesBetween = 3) {
    Frame(30);
    Push(first);
    Push(first, false);
    Frame(framesBetween);
    const std::string pushed = Push(second);
    Push(second, false);
    return pushed;
  };
  // The whole dash fits into the frame of the second push: it starts in the direction of the move
  // and ends at once, before the key comes up.
  const std::string dash = "Move(1,0) Dash+(1,0) Dash(1,0) Dash- Dash(0,0)";
  EXPECT_EQ(pushTwice(KeyCode::D, KeyCode::D), dash);
  EXPECT_EQ(Push(KeyCode::D), "Move(1,0)") << "a third push begins anew";
  Push(KeyCode::D, false);
  EXPECT_EQ(pushTwice(KeyCode::D, KeyCode::A), "Move(-1,0)");
  EXPECT_EQ(Push(KeyCode::D), "Move(1,0)") << "back again is not twice";
  Push(KeyCode::D, false);
  EXPECT_EQ(pushTwice(KeyCode::D, KeyCode::D, 15), "Move(1,0)");

  Frame(30);
  Push(KeyCode::D);
  Push(KeyCode::D, false);
  Push(KeyCode::J);
  EXPECT_EQ(Push(KeyCode::D), "Move(1,0)") << "an attack came between";
  Push(KeyCode::D, false);

  Push(KeyCode::J, false);
  Frame(30);
  Push(KeyCode::D);
  // Locking and unlocking without a frame between them ends the move and lets it begin anew. That
  // makes two moves one way, but the key never came up, so no dash may follow.
  for (const bool isLocked : {true, false}) manager->SetActorActionLock(LockFlag::SpecialLogic, isLocked);
  EXPECT_EQ(Frame(), "Move(0,0) Move(1,0)") << "held all the time";
  Push(KeyCode::D, false);
  manager->InputSettings->SetDoubleMoveToDash(false);
  EXPECT_EQ(pushTwice(KeyCode::D, KeyCode::D), "Move(1,0)");
}

TEST_F(InputManagers, IgnoreCommandsThatNobodyCanPress) {
  Press(KeyCode::J);
  EXPECT_EQ(Push(KeyCode::U), "Attack+") << "and all others go on";
  EXPECT_EQ(bench.TakeErrors(), "Nobody can press the command Ultra\n");
  Push(KeyCode::U, false);
}

TEST_F(InputManagers, LetTwoActionsShareAButton) {
  const auto pad = PlugIn();
  auto extension = manager->ControllerExtensionStore->GetControllerExtension(0, pad->identity, true);
  extension->comboMode = true;
  manager->UpdateLayout(manager->PlayerList[0], pad);
  Set(pad, "X", true);
  EXPECT_EQ(Frame(), "Attack+");
  Set(pad, "Left Shoulder", true);
  // With the assist button down, X changes from Attack to Jump, which the setup marks as combined.
  // This takes two frames, and the first tells nothing.
  EXPECT_EQ(Frame(), "");
  EXPECT_EQ(Frame(), "Attack- Jump+");
  Set(pad, "X", false);
  EXPECT_EQ(Frame(), "Jump-");
  Set(pad, "Left Shoulder", false);
  Frame(2);

  extension->assistActionId = -1;
  Set(pad, "X", true);
  EXPECT_EQ(Frame(), "Attack+") << "without an assist button it isn't held";
}

TEST_F(InputManagers, ReleaseWhatTheDynamicActionNoLongerStandsFor) {
  EXPECT_EQ(Push(KeyCode::L), "");
  Push(KeyCode::L, false);
  const auto config = MakeRef<ActorVirtualButtonConfig>();
  using Config = ActorVirtualButtonConfig;
  const auto entry = [](List<InputCmd> commands, uint32_t potential) {
    return Config::VirtualButtonEntry{std::move(commands), {Config::PotentialEntry{._1 = potential}}};
  };
  // Actor 7 has four entries under the key 1. Given the potential 55, the third is taken, although
  // two entries that name no potential stand before it; the fourth asks for 66.
  config->actorEntries = {
      {7,
       {{1,
         {entry({InputCmd::Skill}, 0), entry({InputCmd::Skill, InputCmd::Jump}, 0),
          entry({InputCmd::Attack, InputCmd::Jump}, 55), entry({InputCmd::Dash, InputCmd::Jump}, 66)}}}}};
  manager->ActorVirtualButtonConfig = config;
  manager->UpdateDynamicCmdBinding(0, 8, 1, {});
  EXPECT_EQ(Push(KeyCode::L), "Summon+");
  manager->UpdateDynamicCmdBinding(0, 7, 1, {55});
  // L is still down while its meaning changes. The old command is released in the next frame, but
  // the new ones wait until the key is pushed again.
  EXPECT_EQ(Frame(), "Summon-");
  EXPECT_EQ(Push(KeyCode::L, false), "");
  EXPECT_EQ(Push(KeyCode::L), "Attack+ Jump+");
  manager->UpdateDynamicCmdBinding(0, 7, 1, {55});
  EXPECT_EQ(Frame(), "") << "nothing has changed";
  manager->ResetDynamicBinding(0);
  EXPECT_EQ(Frame(), "Attack- Jump-");
}

TEST_F(InputManagers, ServeEachPlayer) {
  const auto pad = PlugIn();
  package->Assign(manager->PlayerList[1], pad);
  Set(pad, "B", true);
  Press(KeyCode::K);
  EXPECT_EQ(Frame(), "Jump+") << "the second one doesn't play";
  EXPECT_FALSE(manager->DualMode());
  manager->PlayerList[1]->isPlaying = true;
  EXPECT_TRUE(manager->DualMode());
  // B has been down since before the player joined; it counts now without a new push.
  EXPECT_EQ(Frame(), "2:Attack+");
}

void NoteCommand(const char* name, int32_t command, Fp2 direction, int32_t press) {
  Bench::Note(name + EnumName(static_cast<InputCmd>(command)) + (press != 0 ? "+" : "") + Place(direction));
}

TEST_F(InputManagers, SendCommandsToOnlineGames) {
  struct WaitingRoom : Object, CommandReceiver {
    void SendInputCommand(int32_t command, Fp2 direction, int32_t press) override {
      NoteCommand("wait:", command, direction, press);
    }
  };
  struct Arena : Object, CommandReceiver {
    void PlayerSelfDirChanged(Fp2 direction) override { Bench::Note("show" + Place(direction)); }
  };
  struct Queue : PVP::InputManager {
    void AddCmdToList(int32_t command, Fp2 direction, int32_t press, int32_t type, const Bytes& bytes) override {
      NoteCommand("fight:", command, direction, press);
      PVP::InputManager::AddCmdToList(command, direction, press, type, bytes);
    }
  };
  WaitingRoom room;
  CommandReceiver::Current = &room;
  EXPECT_EQ(Push(KeyCode::D), "wait:Move(1,0)");
  Arena arena;
  CommandReceiver::Current = &arena;
  const auto queue = GameObject::Create("Queue")->AddComponent<Queue>();
  Press(KeyCode::J);
  // Both keys change in one frame. The arena shows the direction first, then the move and the
  // attack enter the queue, and the actors get no note.
  EXPECT_EQ(Push(KeyCode::D, false), "show(0,0) fight:Move(0,0) fight:Attack+(0,0)");
  EXPECT_EQ(queue->GetCmdList().Count(), 2) << "for the next step of the logic";
  // The static pointer must not outlive the local arena. With the queue destroyed too, the actors
  // are told directly again.
  CommandReceiver::Current = nullptr;
  NamedObject::DestroyImmediate(&queue->gameObject());
  EXPECT_EQ(Push(KeyCode::J, false), "Attack-");
}

// Directions are sent in thousandths, rounded down. What the game adds waits for the next frame.
TEST(OnlineCommands, AreSentAtOnceWhenConnected) {
  struct Room : Object, LockstepState {
    void Exit() override {}
    bool IsConnected() const override { return true; }
    void SendInputCommand(const List<InputCommandData>& list) override {
      for (const InputCommandData& one : list)
        sent += Format("{0}({1},{2}){3} ", one.command, one.dirX, one.dirY, one.press);
      sent += "| ";
    }
    std::string sent;
  };
  Bench bench;
  Room room;
  LockstepState::Current = &room;
  room.m_running = true;
  const auto queue = GameObject::Create("Queue")->AddComponent<PVP::InputManager>();
  queue->AddCacheCmd(static_cast<int32_t>(CustomPVPCmd::Chat), 3, 0, 0);
  // A thousand times the direction is 707.1 and -707.1, sent as 707 and -708. This command
  // overtakes the chat command cached before it, which leaves with the tick, its 3 turned into
  // 3000.
  queue->AddCmdToList(15, {Fp(7071) / 10000, Fp(-7071) / 10000}, 0);
  queue->Tick(0.1f);
  EXPECT_EQ(room.sent, "15(707,-708)0 | 1002(3000,0)0 | ");
  // One command comes while input is switched off, the other after the game is over. Neither
  // reaches the room, and a single one is in the list afterwards.
  queue->SetInputEnableState(false);
  queue->AddCmdToList(15, {}, 0);
  room.m_isGameOver = true;
  queue->SetInputEnableState(true);
  queue->AddCmdToList(16, {}, 1);
  EXPECT_EQ(room.sent, "15(707,-708)0 | 1002(3000,0)0 | ");
  EXPECT_EQ(queue->GetCmdList().Count(), 1);
}

// Touch controls worked by the test, which fills in direction and presses for the manager to
// fetch.
class TouchButtons : public Component, public ITouchInput {
 public:
  bool IsOpen() const override { return isOpen; }
  bool TrySyncDirection(Vector2 way) override { return synced = way.x, true; }
  Vector2 Direction() const override { return direction; }
  // Hands the presses over once and leaves an empty list, so none is told twice. Whether a button
  // is held stays until the test changes it.
  Presses TakePresses() override { return std::exchange(presses, {{}, presses.isAnyHeld}); }

  bool isOpen = true;
  float synced = 0;
  Vector2 direction;
  Presses presses;
};

TEST_F(InputManagers, FollowTheTouchScreen) {
  const auto touch = GameObject::Create("TouchInput")->AddComponent<TouchButtons>();
  inputHooks.openWindow = [&](const std::string& name) { return name == "TouchInput" ? touch : nullptr; };
  manager->SetupTouchInput();
  manager->PlayerList[1]->isPlaying = true;
  touch->direction = {1, 1};
  EXPECT_EQ(Frame(), "Move(1,1)") << "the second player has a device of his own";
  manager->InputSettings->SetCrouchByStick(false);
  EXPECT_EQ(Frame(), "Move(1,0)");
  touch->presses = {{{InputCmd::Attack, true}, {InputCmd::Attack, false}, {InputCmd::Skill, true}}, true};
  // A press and a release within one frame both arrive, in order. While a button is held, the
  // vertical part that the setting took away counts again.
  EXPECT_EQ(Frame(), "Attack+ Attack- Skill+ Move(1,1)");
  touch->presses = {{{InputCmd::Skill, false}}, false};
  EXPECT_EQ(Frame(), "Skill-");
  EXPECT_EQ(Frame(), "Move(1,0)");
  EXPECT_EQ(Push(KeyCode::A), "Move(-1,0)") << "the device comes first";
  EXPECT_EQ(touch->synced, -1);
  Push(KeyCode::A, false);
  touch->presses = {{{InputCmd::Attack, true}}, true};
  Frame();
  touch->isOpen = false;
  touch->direction = {};
  touch->presses = {{{InputCmd::Attack, false}}, false};
  // The controls close in the same frame in which the button comes up. Attack and move must still
  // end, or the actor would run on.
  EXPECT_EQ(Frame(), "Attack- Move(0,0)");
  manager->ResolveActorAxis(0, {1, 0}, false);
  EXPECT_EQ(Frame(3), "Move(1,0)") << "closed controls hold nobody back";
  // The hook refers to a local variable of this test, so it must not stay behind.
  inputHooks = {};
}

}  // namespace
}  // namespace zarn
