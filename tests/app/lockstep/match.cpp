/*
 * Runs a match between processes: the relay lives in this one, and each player is a child process
 * started from the same program. The constructor opens the relay and a room, Start hands a child
 * its settings through the environment, and the child writes its states, trace and frames into the
 * match's folder. The other methods stop, wake or await the children and read those files, often
 * while they are still being written. A map from seat to process id holds the children that
 * haven't been waited for, so a seat has to be started before it is held, killed or joined.
 */
#include "match.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "orvane/zarn/client/client.pb.h"

namespace zarn {

namespace fight = ::orvane::orvservice::fight;

namespace {

// Handed out by seat counted from 0, beginning again after the last: seat 4 gets the same as seat
// 0.
constexpr uint32_t heroes[] = {103501, 101401, 102901, 103801};
// Together with the process id it gives each match a folder of its own.
int count = 0;  // of matches so far

// The message depends on the scene, and the run goes with the first seat alone, and just in
// ScenePvpBreed.
std::string DescribeHero(const std::string& scene, int seat, std::string_view run) {
  const uint32_t hero = heroes[seat % std::size(heroes)];
  if (scene == "ScenePvpBreed") {
    ::orvane::zarn::client::PveTeamFightPlayerData data;
    data.set_seedactorid(hero);
    if (seat == 0) data.set_extrainfo(std::string(run));
    return data.SerializeAsString();
  }
  ::orvane::zarn::client::BossRushFightPlayerData data;
  data.set_actorid(hero);
  return data.SerializeAsString();
}

// Of a client that may be in the middle of a line
std::vector<std::string> ReadWholeLines(const std::string& path) {
  std::vector<std::string> lines;
  std::ifstream file(path);
  // A last line without a line break sets eof while it is read and is dropped, since the client
  // may still be writing it. "12", a line break and "13" give just "12".
  for (std::string line; std::getline(file, line) && !file.eof();) lines.push_back(line);
  return lines;
}

std::string ReadFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

}  // namespace

// Unlike ReadWholeLines, it keeps a last line that has no line break. A missing file gives no
// lines.
std::vector<std::string> ReadLines(const std::string& path) {
  std::vector<std::string> lines;
  std::ifstream file(path);
  for (std::string line; std::getline(file, line);) lines.push_back(line);
  return lines;
}

Match::Match(std::string scene, const Room& size)
    : scene(scene),
      folder(std::filesystem::temp_directory_path() / Format("match_{0}_{1}", getpid(), ++count)),
      steps(size.steps),
      explores(size.explores && scene == "ScenePvpBreed") {
  std::filesystem::create_directories(folder);
  // The relay has to run first: Start asks it for its port.
  EXPECT_TRUE(server.StartFightServer());
  room.set_specify_fieldid("room");
  room.set_frame_interval_ms(size.intervalMs);
  room.set_max_lifetime_secs(3600);
  room.set_open_hash_check(true);
  room.set_max_hasherrnty_count(10);
  // Seats count from 1 in ids and teams, but from 0 in DescribeHero. Each player is a team of his
  // own.
  for (int seat = 1; seat <= size.seats; ++seat) {
    auto& fighter = *room.add_fighter_infos();
    fighter.set_id(std::to_string(seat));
    fighter.set_team_id(seat);
    fighter.set_user_data(DescribeHero(scene, seat - 1, size.run));
  }
  // Each client gets this token from Start and enters the room with it.
  token = server.CreateFightField(room)->token();
}

Match::~Match() {
  // SIGKILL also ends a client that Hold has stopped, and waiting for it leaves no dead process
  // behind.
  for (const auto& [seat, client] : clients) kill(client, SIGKILL), waitpid(client, nullptr, 0);
  server.StopFightServer();
  // After a failure the folder stays, because the messages point to the logs in it.
  if (!testing::Test::HasFailure()) std::filesystem::remove_all(folder);
}

// This very program again. What it says goes into its log.
void Match::Start(const std::string& seat, Settings settings) {
  // Otherwise WaitForStep could take the steps of an earlier life for those of the new one. The
  // log is appended to, so it tells of both.
  std::filesystem::remove(FileOf(seat, "states"));
  constexpr uint32_t forEver = 1'000'000;
  // insert leaves names alone that are already there, so what the caller has set goes before these
  // values.
  settings.insert({{"SEAT", seat},
                   {"SCENE", scene},
                   {"STEPS", std::to_string(steps == 0 ? forEver : steps)},
                   {"TOKEN", token},
                   {"FILES", folder + "/" + seat},
                   {"EXPLORES", explores ? "1" : ""},
                   {"TCP", "127.0.0.1:" + std::to_string(server.GetTcpPort())}});
  std::vector<std::string> texts;
  for (const auto& [name, value] : settings) texts.push_back("MATCH_" + name + "=" + value);
  for (char** one = environ; *one != nullptr; ++one) {
    // A filter or a shard number meant for the parent could otherwise keep the child from running
    // its one test.
    const bool choosesTests = std::string_view(*one).starts_with("GTEST_");  // of which a client has one
    if (!choosesTests) texts.push_back(*one);
  }
  std::vector<char*> environment;
  // Pointers are taken once the list of texts is complete: when it grows, its strings may move and
  // take their characters with them.
  for (std::string& text : texts) environment.push_back(text.data());
  environment.push_back(nullptr);
  // The client's test is disabled so that an ordinary run passes it by; the last argument makes it
  // run here.
  std::string arguments[] = {"client", "--gtest_filter=MatchClient.*", "--gtest_also_run_disabled_tests"};
  char* const given[] = {arguments[0].data(), arguments[1].data(), arguments[2].data(), nullptr};
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, FileOf(seat, "log").c_str(), O_WRONLY | O_CREAT | O_APPEND,
                                   0600);
  // The actions happen in the order in which they were added, so standard error follows standard
  // output into the log.
  posix_spawn_file_actions_adddup2(&actions, STDOUT_FILENO, STDERR_FILENO);
  const std::string program = settings.contains("PROGRAM") ? settings["PROGRAM"] : "/proc/self/exe";
  // The new process id replaces the one kept for this seat, so a client that still runs has to be
  // killed first, as BringBack does.
  EXPECT_EQ(posix_spawn(&clients[seat], program.c_str(), &actions, nullptr, given, environment.data()), 0) << program;
  posix_spawn_file_actions_destroy(&actions);
}

// The client can't save anything at its end: its states stay, but the files that it writes when it
// finishes are missing.
void Match::Kill(const std::string& seat) {
  kill(clients.at(seat), SIGKILL);
  waitpid(clients.at(seat), nullptr, 0);
  clients.erase(seat);
}
// The new life gets BACK and the usual settings; what the first Start was given besides has to be
// given again. It returns once the client has written a step.
void Match::BringBack(const std::string& seat) {
  Kill(seat);
  Start(seat, {{"BACK", "1"}});
  WaitForStep(seat, 1);
}

void Match::Hold(const std::string& seat) { kill(clients.at(seat), SIGSTOP); }
void Match::Release(const std::string& seat) { kill(clients.at(seat), SIGCONT); }

// Join(seat) erases the entry and needs the name afterwards, so it gets a copy of the key.
void Match::Join() {
  while (!clients.empty()) Join(std::string(clients.begin()->first));
}

// Waits without a limit of its own. The status is 0 just when the client has exited with 0, so a
// failed test and a death by a signal both show here.
void Match::Join(const std::string& seat) {
  int status = 0;
  waitpid(clients.at(seat), &status, 0);
  clients.erase(seat);
  EXPECT_EQ(status, 0) << FileOf(seat, "log");
}

// Reading the number stops at the first tab, so a line that begins with 97 is kept under step 97.
// If a step was written twice, the later line counts.
std::map<uint32_t, std::string> Match::StatesOf(const std::string& seat) const {
  std::map<uint32_t, std::string> states;
  for (const std::string& line : ReadWholeLines(FileOf(seat, "states")))
    states[static_cast<uint32_t>(std::stoul(line))] = line;
  return states;
}

uint32_t Match::LastStepOf(const std::string& seat) const {
  const std::vector<std::string> lines = ReadWholeLines(FileOf(seat, "states"));
  return lines.empty() ? 0 : static_cast<uint32_t>(std::stoul(lines.back()));
}

// False when nothing has got on for a while. A busy machine may need minutes, as long as it does.
template <class IsDone, class LastStep> static bool WaitUntil(IsDone isDone, LastStep lastStep) {
  using Clock = std::chrono::steady_clock;
  constexpr auto patience = std::chrono::seconds(90);
  uint32_t last = 0;
  for (auto end = Clock::now() + patience; !isDone(); std::this_thread::sleep_for(std::chrono::milliseconds(200))) {
    const uint32_t now = lastStep();
    // Any change of the step starts the 90 seconds anew, so the limit is on standing still and not
    // on the whole wait.
    if (std::exchange(last, now) != now) end = Clock::now() + patience;
    if (Clock::now() > end) return false;
  }
  return true;
}

// A failure leaves just this method; the caller goes on after it.
void Match::WaitForStep(const std::string& seat, uint32_t step) const {
  const auto last = [&] { return LastStepOf(seat); };
  ASSERT_TRUE(WaitUntil([&] { return last() >= step; }, last))
      << "it stands at step " << last() << ": " << FileOf(seat, "log");
}

void Match::ExpectEqual(const std::string& one, const std::string& other, uint32_t first, size_t least) const {
  // Counts the steps from `first` on that both have written. With steps 1 to 300 here, 150 to 280
  // there and `first` at 200, that is 200 to 280, so 81.
  const auto countCommon = [&] {
    const auto states = StatesOf(one), others = StatesOf(other);
    const auto isCommon = [&](const auto& state) { return state.first >= first && others.contains(state.first); };
    return static_cast<size_t>(std::ranges::count_if(states, isCommon));
  };
  // One may still be far behind.
  WaitUntil([&] { return countCommon() >= least; }, [&] { return std::min(LastStepOf(one), LastStepOf(other)); });
  // Counted anew in place of looking at what the wait returned, so the message tells how many
  // there are.
  EXPECT_GE(countCommon(), least) << "their logs: " << folder;
  const std::string difference = FirstFieldThatDiffers(one, other, first);
  if (difference.empty()) return;
  ADD_FAILURE() << "players " << one << " and " << other << " part in step " << difference << "\n"
                << FirstCallThatDiffers(one, other) << "\ntheir logs: " << folder;
}

std::string Match::FirstFieldThatDiffers(const std::string& one, const std::string& other, uint32_t first) const {
  const auto states = StatesOf(one), others = StatesOf(other);
  // The map is ordered by step, so the first difference found is the earliest. Steps that the
  // other hasn't seen are passed over.
  for (auto state = states.lower_bound(first); state != states.end(); ++state) {
    const auto same = others.find(state->first);
    if (same == others.end() || state->second == same->second) continue;
    const std::vector<std::string_view> fields = Split(state->second, "\t"), otherFields = Split(same->second, "\t");
    // The shorter list ends the comparison, and the side without a field is told as "nothing".
    // Each side keeps the field's name: "97 1002.hp 90 / 1002.hp 89".
    const auto field = std::ranges::mismatch(fields, otherFields);
    const auto textOf = [](auto at, const auto& list) { return at == list.end() ? "nothing" : std::string(*at); };
    return Format("{0} {1} / {2}", state->first, textOf(field.in1, fields), textOf(field.in2, otherFields));
  }
  return "";
}

// Each has kept its latest steps. In the first one each makes its own heroes first.
std::string Match::FirstCallThatDiffers(const std::string& one, const std::string& other) const {
  std::vector<std::string> calls = ReadLines(FileOf(one, "trace")), others = ReadLines(FileOf(other, "trace"));
  if (calls.empty() || others.empty()) return "nothing was traced";
  const auto stepOf = [](const std::string& call) { return std::stoi(call); };
  // Compares from the later of the two beginnings: traces that start in steps 40 and 55 are both
  // cut to 55 and later. The step is the number in front of the colon.
  const int first = std::max({2, stepOf(calls[0]), stepOf(others[0])});
  for (auto* list : {&calls, &others}) std::erase_if(*list, [&](const std::string& call) { return stepOf(call) < first; });
  const auto call = std::ranges::mismatch(calls, others);
  // One trace may just end earlier than the other, which is no difference.
  if (call.in1 == calls.end() || call.in2 == others.end()) return "no traced call differs";
  return *call.in1 + " / " + *call.in2;
}

// Needs the frames that a client saves at its end, so the seat has to be joined first. Fighters
// and interval come from the room, as the client doesn't write them. There is one such file in a
// match, and a second call overwrites it.
std::string Match::SaveReplay(const std::string& seat) const {
  fight::ReplayFile replay;
  replay.ParseFromString(ReadFile(FileOf(seat, "frames")));
  replay.mutable_field_info()->set_id("replay");
  *replay.mutable_field_info()->mutable_fighter_infos() = room.fighter_infos();
  replay.mutable_field_info()->set_frame_interval_ms(room.frame_interval_ms());
  const std::string path = folder + "/match.replay";
  // The stream is a temporary, so the file is written out and closed before the path is returned.
  std::ofstream(path, std::ios::binary) << replay.SerializeAsString();
  return path;
}

}  // namespace zarn
