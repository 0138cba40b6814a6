/*
 * Plays one boss fight in two processes and compares what they computed, step by step.
 * IsEqualForAll runs the relay, creates the field and starts this same executable twice, with
 * seat, token, address and output path as environment variables; the disabled test Plays is what
 * runs there. Each client writes a line of state for each step and at its end a trace of calls.
 * The parent waits for both, looks for the first step that differs, and then for the first call
 * that does.
 */
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <fstream>

#include "LsApi.pb.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/client/play.h"
#include "app/input/online_commands.h"
#include "app/lockstep/host/pvp_match.h"
#include "app/lockstep/modes/pvp_boss.h"
#include "app/root/scene_manager.h"
#include "engine/core/format.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"
#include "math/trace/log_track_file.h"
#include "net/fight_server/fight_svr.h"
#include "net/rest/rest_manager.h"
#include "orvane/zarn/client/client.pb.h"

namespace zarn {
namespace {

namespace fight = ::orvane::orvservice::fight;

// At 33 ms a frame about 20 seconds, well within the 100 that a client allows itself.
constexpr uint32_t lastFrame = 600;

std::string Setting(const char* name) {
  const char* value = std::getenv(name);
  return value == nullptr ? "" : value;
}

// All that a step can change, of everybody
std::string DescribeStep() {
  // The state of the random numbers comes first: a draw too many on one device shows there even if
  // no actor has moved differently yet.
  std::string text = Format("{0}: {1}", LockStepManager::Instance()->m_logicFrame, LockStepManager::Instance()->m_random.state);
  for (const Ref<ActorBase>& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
    if (!actor || !actor->Attr) continue;
    const Fp2 place = actor->PositionFp();
    text += Format(" | {0} {1} {2} {3} {4}", actor->UniqueId, place.x.value, place.y.value, actor->Attr->HP().value,
                   actor->ActionMgr ? actor->ActionMgr->CurrentActionName() : "");
  }
  return text;
}

// What a player does, by the frame: it walks, jumps and hits.
void PlaySomething(uint32_t frame, uint32_t seat) {
  const auto queue = PVP::InputManager::Instance();
  // The seats are 17 frames apart. Seat 1 starts to walk right at frame 73, as 73 + 17 = 90, and
  // seat 2 to walk left at frame 56, as 56 + 34 = 90.
  const uint32_t turn = (frame + 17 * seat) % 90;
  const auto press = [&](InputCmd command, int32_t state) { queue->AddCmdToList(static_cast<int32_t>(command), {}, state); };
  if (turn == 0) queue->AddCmdToList(static_cast<int32_t>(InputCmd::Move), {seat % 2 == 1 ? Fp::One : -Fp::One, 0}, 0);
  if (turn == 30) queue->AddCmdToList(static_cast<int32_t>(InputCmd::Move), {}, 0);
  // Presses at 10, 30, 50 and 70 of each turn and lets go two frames later; at 70 it jumps as
  // well.
  if (turn % 20 == 10) press(InputCmd::Attack, 1);
  if (turn % 20 == 12) press(InputCmd::Attack, 0);
  if (turn == 70) press(InputCmd::Jump, 1);
  if (turn == 72) press(InputCmd::Jump, 0);
}

// One line for each call that was traced: its step, its id, and its numbers
void WriteTrace(const std::string& path) {
  std::ofstream file(path);
  for (const LogTrack::LogTrackFrame& frame : FSPDebuger::CreateTrackFile("test").frames) {
    // The numbers of all calls in a frame lie in one row, so this runs on from call to call.
    size_t next = 0;
    for (const uint16_t item : frame.items) {
      // An item holds the id above its lowest four bits and the count of numbers in them: 291 is
      // call 18 with 3 numbers.
      file << frame.frameIndex << ": call " << item / 16;
      for (int count = item % 16; count > 0; --count) file << ' ' << frame.args[next++];
      file << '\n';
    }
  }
}

// The program of one player; the test below starts it.
TEST(BossRushClient, DISABLED_Plays) {
  const std::string seat = Setting("SEAT");
  Play play;
  play.Tap("Login", "Start");
  play.Reach("SceneLobby");
  // Replaces the identity once the lobby is reached. The account has to be a fighter id of the
  // field, "1" or "2".
  const auto identity = MakeRef<Moxa::Network::Identity>();
  identity->AccountId = seat;
  Moxa::Network::Rest::RestManager::Instance()->GetService("world")->Identity = identity;
  PvpDefine::NetProtocol = "Tcp";
  // Tracing and room are set before the scene is loaded, which goes online with them.
  PvpMatch::SetLogTrackInfo(lastFrame, true, true, true, true);
  PvpMatch::SetRoomInfo("room", Setting("TOKEN"), Setting("ADDRESS"), "", "", false);
  Moxa::Scene::SceneManager::LoadScene("ScenePvpBoss");
  play.Reach("ScenePvpBoss");

  std::ofstream states(Setting("STATES"));
  const Ptr<LockStepManager> clock = LockStepManager::Instance();
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(100);
  const double picture = seat == "1" ? 1 / 60.0 : 1 / 15.0;  // one device is slow
  uint32_t seen = 0;
  while (clock->m_logicFrame < lastFrame && !clock->m_isGameOver && std::chrono::steady_clock::now() < end) {
    // Waits until the scene has installed its step function and wraps it before the first step.
    // This can happen in several rounds; it starts from the recorded function each time, so
    // wrappers don't pile up.
    if (clock->m_logicFunction && clock->m_logicFrame == 0) {
      clock->m_logicFunction = LockStepManager::LogicUpdate([&, scene = clock->m_logicFunctionRecord](Fp dt) {
        const uint32_t before = clock->m_logicFrame;
        scene(dt);
        // The rest of a batch after the end of the fight does nothing
        if (clock->m_logicFrame != before) {
          // std::endl writes the line out at once, so the steps before a crash are kept.
          states << DescribeStep() << std::endl;
        }
      });
    }
    MainLoop::Step(picture);
    // Once a picture, with the newest frame only: after steps 31 and 32 in one picture just 32 is
    // played. Presses skipped that way do no harm, as both clients act on what the relay sends.
    if (clock->m_logicFrame != seen && seen != 0) PlaySomething(clock->m_logicFrame, static_cast<uint32_t>(std::stoul(seat)));
    seen = clock->m_logicFrame;
    // Half of the picture's time, about 33 ms for the slow device; the rest is left for the work.
    usleep(static_cast<useconds_t>(picture * 500'000));
  }
  EXPECT_EQ(clock->m_hashErrorState, 0);
  EXPECT_EQ(clock->m_replay->field_info().id(), "room");
  WriteTrace(Setting("STATES") + ".trace");
  // Like any failure here, an error makes the exit status nonzero, which is how the parent learns
  // of it.
  EXPECT_EQ(play.TakeErrors(), "");
}

// This very program again, for the test above. What it says goes into `log`.
pid_t StartClient(std::vector<std::string> settings, const std::string& log) {
  // The inherited variables come after the given ones, since getenv takes the first of two with
  // the same name.
  for (char** one = environ; *one != nullptr; ++one) settings.push_back(*one);
  std::vector<char*> environment;
  // Only now that `settings` no longer grows: adding to it could move the strings and leave these
  // pointers dangling.
  for (std::string& setting : settings) environment.push_back(setting.data());
  environment.push_back(nullptr);
  std::string arguments[] = {"client", "--gtest_filter=BossRushClient.*", "--gtest_also_run_disabled_tests"};
  char* const given[] = {arguments[0].data(), arguments[1].data(), arguments[2].data(), nullptr};
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, log.c_str(), O_WRONLY | O_CREAT, 0600);
  // After the open, so that both outputs end in the same log.
  posix_spawn_file_actions_adddup2(&actions, STDOUT_FILENO, STDERR_FILENO);
  pid_t client = -1;
  EXPECT_EQ(posix_spawn(&client, "/proc/self/exe", &actions, nullptr, given, environment.data()), 0);
  posix_spawn_file_actions_destroy(&actions);
  return client;
}

// A missing file gives no lines, so a client that died early shows up in the count.
std::vector<std::string> ReadLines(const std::string& path) {
  std::vector<std::string> lines;
  std::ifstream file(path);
  for (std::string line; std::getline(file, line);) lines.push_back(line);
  return lines;
}

// Two programs, each with another local player, come to the same state in every step.
TEST(BossRush, IsEqualForAll) {
  const LogSink before = SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  const std::string folder = std::filesystem::temp_directory_path() / ("boss_rush_" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  FightServer::FightSvr server;
  ASSERT_TRUE(server.StartFightServer());
  fight::ApiCreateFieldPostReq request;
  request.set_specify_fieldid("room");
  request.set_frame_interval_ms(33);
  request.set_max_lifetime_secs(600);
  request.set_open_hash_check(true);
  request.set_max_hasherrnty_count(1);
  for (const char* id : {"1", "2"}) {
    ::orvane::zarn::client::BossRushFightPlayerData hero;
    hero.set_actorid(103501);
    auto& fighter = *request.add_fighter_infos();
    fighter.set_id(id);
    fighter.set_user_data(hero.SerializeAsString());
  }
  const std::string token = server.CreateFightField(request)->token();
  std::vector<pid_t> clients;
  for (const std::string seat : {"1", "2"}) {
    clients.push_back(StartClient({"SEAT=" + seat, "TOKEN=" + token, "ADDRESS=127.0.0.1:" + std::to_string(server.GetTcpPort()),
                                   "STATES=" + folder + "/" + seat}, folder + "/" + seat + ".log"));
  }
  // The files are complete only when both have ended. A status of 0 also rules out death by a
  // signal.
  for (const pid_t client : clients) {
    int status = 0;
    waitpid(client, &status, 0);
    EXPECT_EQ(status, 0);
  }
  const std::vector<std::string> first = ReadLines(folder + "/1"), second = ReadLines(folder + "/2");
  EXPECT_NEAR(static_cast<double>(first.size()), static_cast<double>(second.size()), 10) << "they stop where a picture ends";
  // Two empty files would be equal too, so enough steps must have been played.
  EXPECT_GE(first.size(), 200u) << "their logs: " << folder;
  // Compares as far as both go; the few steps that one client played longer are no difference.
  const auto different = std::ranges::mismatch(first, second);
  if (different.in1 != first.end() && different.in2 != second.end()) {
    const std::vector<std::string> calls = ReadLines(folder + "/1.trace"), others = ReadLines(folder + "/2.trace");
    const auto call = std::ranges::mismatch(calls, others);
    ADD_FAILURE() << *different.in1 << "\n" << *different.in2 << "\ntheir logs: " << folder << "\nthe first call that differs: "
                  << (call.in1 == calls.end() ? "none" : *call.in1) << " / " << (call.in2 == others.end() ? "none" : *call.in2);
  }
  server.StopFightServer();
  SetLogSink(before);
  // After a failure the folder stays, as the messages point to the logs in it.
  if (!HasFailure()) std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace zarn
