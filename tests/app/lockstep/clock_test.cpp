/*
 * Checks the clock that turns frames from a server into steps of the game. `ClockBench` plays the
 * server and the main loop: `Receive` hands in frames, `Picture` lets time pass and tells how many
 * steps came of it. The tests cover normal running, catching up after a reconnect, running without
 * a room, changes of the stage and replays. The clock shares static state in `PvpDefine`, which
 * has to be put back after each test.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "LsApi.pb.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "engine/bench.h"
#include "engine/core/frame_time.h"
#include "framework/native/host_files.h"
#include "host/script/js_manager.h"
#include "lock_step.pb.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

namespace fight = ::orvane::orvservice::fight;

// The clock with a room whose frames come from the test. Each step notes its number.
struct ClockBench {
  // First of the members, so it is there before the clock is made and goes after it.
  Bench bench;
  Ptr<LockStepManager> clock = GameObject::Create("Lockstep")->AddComponent<LockStepManager>();
  List<Ref<PvpNetPlayerInfo>> players;

  // Without a room the clock gets no `m_lockStep` and has to advance by its own time. The
  // callbacks hold `this`, so a bench must stay where it was made.
  explicit ClockBench(bool hasRoom = true) {
    SetLogSink([](LogLevel, std::string_view, std::string_view) {});
    clock->Init();
    clock->Reset();
    clock->m_running = true;
    clock->Init(players, LockStepManager::RenderUpdate(clock.Get(), [this](float) { ++pictures; }),
                LockStepManager::LogicUpdate(clock.Get(), [this](Fp) { Step(); }));
    if (!hasRoom) return;
    clock->m_lockStep = MakeRef<LockStepProc>();
    clock->m_lockStep->m_state = LockStepState::Lockstep;
  }
  ~ClockBench() {
    // `PvpDefine` outlives the bench: players or the replay flag left in it would reach the next
    // test.
    clock->Exit();
    PvpDefine::ls_info->Clear();
    PvpDefine::IsReplay = false;
  }

  void Step() {
    // The frame number is moved on by this callback, as the game's own step has to do it; a clock
    // whose step didn't would stay at the same frame.
    ++clock->m_logicFrame;
    ++steps;
    clock->SendInputCommand({});
    if (onStep) onStep();
  }
  void Receive(uint32_t from, uint32_t to) const {
    // Both ends are included.
    for (uint32_t frame = from; frame <= to; ++frame) {
      auto drive = std::make_shared<::FightFrameDrive>();
      drive->set_cur_frame(frame);
      clock->ReceiveDataCallback(drive);
    }
  }
  // How many steps one picture brings
  int Picture(double seconds = 0.04) {
    MainLoop::Step(seconds);
    // Set to zero after the main loop has run, so that just the steps of `Tick` are counted.
    steps = 0;
    clock->Tick(static_cast<float>(seconds));
    return steps;
  }

  int steps = 0, pictures = 0;
  std::function<void()> onStep;
};

TEST(LockstepClock, RunsWhatHasComeAFewStepsAtATime) {
  ClockBench bench;
  EXPECT_EQ(bench.Picture(), 0);
  bench.Receive(0, 12);
  // The newest frame waits until a later one has come: frames 0 to 12 give twelve steps, at most
  // five per picture, so 5, 5 and 2.
  EXPECT_EQ(bench.Picture(), 5);
  EXPECT_EQ(bench.Picture(0.01), 0) << "not more often than steps are long";
  EXPECT_EQ(bench.Picture(), 5);
  EXPECT_EQ(bench.Picture(), 2);
  EXPECT_EQ(bench.Picture(), 0);
  bench.Receive(14, 15);
  // Frame 14 releases frame 12, and then the gap stops the clock.
  EXPECT_EQ(bench.Picture(), 1) << "frame 13 is missing";
  EXPECT_EQ(bench.Picture(), 0);
  // Frames 10 to 12 come a second time and aren't run again. With 13 there, 13 and 14 can run, and
  // 15 waits as the newest.
  bench.Receive(10, 13);
  EXPECT_EQ(bench.Picture(), 2);
  EXPECT_EQ(bench.clock->m_logicFrame, 15u);
}

TEST(LockstepClock, CatchesUpQuicklyAndGivesUpWhenItCannot) {
  ClockBench bench;
  bench.Receive(0, 130);
  bench.clock->m_reconnect = true;
  // While it catches up, the length of a picture doesn't matter and up to 40 steps fit into one.
  // The 130 steps take three full pictures and a rest of 10.
  EXPECT_EQ(bench.Picture(0.001), 40);
  EXPECT_EQ(bench.Picture(0.001), 40);
  EXPECT_EQ(bench.Picture(0.001), 40);
  EXPECT_TRUE(bench.clock->m_reconnect);
  EXPECT_EQ(bench.Picture(0.001), 10);
  bench.Receive(131, 133);
  EXPECT_EQ(bench.Picture(), 3);
  EXPECT_FALSE(bench.clock->m_reconnect);

  bench.clock->m_reconnect = true;
  uint32_t last = 200;
  bench.Receive(134, last);
  for (int second = 0; second < 40 && !bench.clock->m_isGameOver; ++second, last += 100) {
    // 100 frames come per picture but at most 40 are run, so the clock falls back by at least 60
    // each time.
    bench.Receive(last + 1, last + 100);
    bench.Picture(1);
  }
  EXPECT_TRUE(bench.clock->m_isGameOver) << "frames come faster than they are run";
}

// A device that runs each piece before the next one has come is not there yet, nor is it too slow.
TEST(LockstepClock, CatchesUpWithWhatComesInPieces) {
  constexpr uint32_t pieces = 40, size = 30;
  ClockBench bench;
  bench.clock->m_reconnect = true;
  auto& frames = bench.clock->m_lockStep->GetLsData();
  // The server's newest frame, 1200, is known from the start. Having run all that has come is
  // therefore not the same as having caught up.
  frames.SetMaxServerFrame(pieces * size);
  // A piece of 30 fits into one picture's 40 steps, so the clock keeps pace. The 40 pictures last
  // as long as those after which the test before expects it to have given up.
  for (uint32_t piece = 0; piece < pieces; ++piece) {
    EXPECT_TRUE(bench.clock->m_reconnect);
    bench.Receive(piece * size, piece * size + size - 1);
    frames.ForceForwardFrame((piece + 1) * size);
    bench.Picture(1);
    ASSERT_FALSE(bench.clock->m_isGameOver) << piece;
  }
  bench.Receive(pieces * size, pieces * size);
  bench.Picture();
  EXPECT_FALSE(bench.clock->m_reconnect);
}

TEST(LockstepClock, AdvancesByItselfWithoutARoom) {
  ClockBench bench(false);
  // The list was empty; `Init` puts a single player into it.
  EXPECT_EQ(bench.players.Count(), 1);
  EXPECT_EQ(bench.players[0]->teamId, 1);
  EXPECT_NE(bench.clock->m_random.state, 0u);
  int steps = 0;
  for (int i = 0; i < 60; ++i) steps += bench.Picture(1 / 60.0);
  // One second at two pictures per step, so a step is 1/30 of a second long.
  EXPECT_NEAR(steps, 30, 1);
  bench.clock->m_LocalLogicUpdate = false;
  // Now each picture brings one step, however long it lasted.
  EXPECT_EQ(bench.Picture(0.5), 1);
}

// Scripts change the stage in the middle of a step, or leave.
TEST(LockstepClock, MayBeChangedWhileItRuns) {
  ClockBench bench;
  bench.Receive(0, 100);
  bench.onStep = [&] { bench.clock->EnterChangeScene(); };
  // The change begins within the first step, and no further step may follow in that picture. The
  // frames are used up all the same: the number reaches 5.
  EXPECT_EQ(bench.Picture(), 1);
  EXPECT_EQ(bench.clock->m_logicFrame, 5u) << "frames go on while the stage loads";
  EXPECT_EQ(bench.pictures, 0);
  bench.clock->ExitChangeScene();
  // Taken away first, as the next step would otherwise begin another change.
  bench.onStep = nullptr;
  bench.Picture();
  EXPECT_EQ(bench.pictures, 1) << "the scene stayed, and is seen again";
  bench.onStep = [&] { bench.clock->Exit(); };
  // After leaving in the middle of a step, the clock must not go on with the frames that are still
  // waiting.
  EXPECT_EQ(bench.Picture(), 1);
  EXPECT_FALSE(bench.clock->IsActive());
}

// All decide in the same step, once nobody is missing who could still say something.
TEST(LockstepClock, ChangesTheStageWhenAllAreReady) {
  ClockBench bench;
  const auto& members = PvpDefine::ls_info->playerList;
  // Starts at 1 because one member is already in the list; with these two there are three.
  for (int i = 1; i < 3; ++i) PvpDefine::ls_info->playerList.push_back(MakeRef<PvpNetPlayerInfo>());
  const auto announce = [&](size_t member, uint32_t state) {
    ::FightExDataTypeInit message;
    message.set_state(state);
    const std::string bytes = message.SerializeAsString();
    bench.clock->ParseFightExData(*members[member], ::FightExDataType_Init, {bytes.begin(), bytes.end()});
    bench.clock->UpdateLoadingLogic({});
  };
  // Said twice by the same member, it counts once, and 12345 doesn't count as being ready. The
  // third member says nothing and holds up the others until its `netState` is 2.
  announce(0, 999);
  announce(0, 999);
  announce(1, 12345);
  announce(1, 999);
  EXPECT_FALSE(bench.clock->m_changeScene);
  members[2]->netState = 2;
  bench.clock->UpdateLoadingLogic({});
  EXPECT_TRUE(bench.clock->m_changeScene);
  // The marks are cleared for the next change, or that one would begin at once.
  EXPECT_FALSE(members[0]->enterNextStage);
  bench.clock->ChangeSceneBegin();
  // 888 ends the change as 999 began it: when both who are still there have said it.
  announce(1, 888);
  EXPECT_TRUE(bench.clock->m_changeScene);
  announce(0, 888);
  EXPECT_FALSE(bench.clock->m_changeScene);
  // These bytes are no valid message, and have to be passed over without an exception.
  bench.clock->ParseFightExData(*members[0], ::FightExDataType_Init, {255, 255, 255});
}

TEST(LockstepClock, KeepsFramesWhoseInputsAreBroken) {
  fight::FrameInfo frame;
  frame.set_frame_seq(7);
  ::FightPlayerInstructions commands;
  commands.add_ins()->set_cmd(15);
  for (const auto& [fighter, input] :
       {std::pair<uint32_t, std::string>{0, commands.SerializeAsString()}, {9, "\x0a"}, {0, "\xff\xff\xff"}, {0, ""}}) {
    fight::Input& one = *frame.add_inputs();
    one.set_fighter_idx(fighter);
    one.set_input(input);
  }
  fight::Input& empty = *frame.add_inputs();  // of a player that had nothing to say
  empty.set_input_seq(3);
  const auto member = MakeRef<PvpNetPlayerInfo>();
  member->playerUid = 77;
  const auto drive = LockStepProc::MakeDrive(frame, {member});
  std::string seen;
  for (const auto& entry : drive->player_frame_ins()) seen += Format("{0}:{1} ", entry.fight_uid(), entry.ins().ins_size());
  // Each of the five inputs keeps an entry, in the same order. Those that can't be used have the
  // uid 0 and no instructions, while an empty text of a known player keeps the 77.
  EXPECT_EQ(seen, "77:1 0:0 0:0 77:0 0:0 ");
  EXPECT_EQ(drive->cur_frame(), 7u);
}

TEST(LockstepClock, PlaysReplaysStepByStep) {
  // The process number keeps test runs at the same time out of each other's folder. The working
  // directory is changed as well, since the clock writes `LockStepHash` into it.
  const std::string folder = std::filesystem::temp_directory_path() / ("replay_" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  const std::filesystem::path before = std::filesystem::current_path();
  std::filesystem::current_path(folder);
  fight::ReplayFile file;
  file.mutable_field_info()->set_id("a/b");
  // More than 32 bits on purpose: the clock's random numbers start from the lower half, which is
  // 5.
  file.mutable_field_info()->set_random_seed((int64_t{1} << 32) + 5);
  file.set_frame_end(20);
  PvpDefine::ReplayFilePath = folder + "/fight.replay";
  Moxa::Native::IO::WriteAllBytes(PvpDefine::ReplayFilePath, file.SerializeAsString());
  {
    ClockBench bench(false);
    EXPECT_TRUE(bench.clock->ReadReplay());
    PvpDefine::IsReplay = true;
    PvpDefine::ReplaySpeed = 4;
    // Initialised a second time, now that the replay has been read and `IsReplay` is set.
    bench.clock->Init(bench.players, nullptr, LockStepManager::LogicUpdate(bench.clock.Get(), [&](Fp) { bench.Step(); }));
    EXPECT_EQ(bench.clock->m_random.state, Detmath::FixedPoint::Random(5).state);
    int steps = 0;
    for (int i = 0; i < 60; ++i) steps += bench.Picture(1 / 30.0);
    // At four times the speed, these two seconds would have room for far more steps; the replay's
    // end at 20 stops them.
    EXPECT_EQ(steps, 20);
    EXPECT_TRUE(bench.clock->m_calledReplayEnd);

    const std::string whole = file.SerializeAsString();
    // An empty file, one cut after four bytes, and one with a byte too many in front.
    for (const std::string& damaged : {std::string(), whole.substr(0, 4), "x" + whole}) {
      Moxa::Native::IO::WriteAllBytes(PvpDefine::ReplayFilePath, damaged);
      EXPECT_FALSE(bench.clock->ReadReplay()) << damaged.size();
    }
    PvpDefine::ReplayFilePath = "/proc/self/mem";  // can't be read
    EXPECT_FALSE(bench.clock->ReadReplay());
    EXPECT_EQ(bench.clock->m_replay->frame_end(), 20) << "the one before stays";
  }
  // The bench's destructor, which has run at the end of the block above, doesn't reset the speed.
  PvpDefine::ReplaySpeed = 1;
  EXPECT_FALSE(std::filesystem::is_empty(folder + "/LockStepHash"));
  // Left before the folder is removed, so the process doesn't stay in a directory that is gone.
  std::filesystem::current_path(before);
  std::filesystem::remove_all(folder);
  PvpDefine::ReplayFilePath.clear();
}

}  // namespace
}  // namespace zarn
