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
#include "orvane/zarn/client/client.pb.h"

namespace zarn {

namespace fight = ::orvane::orvservice::fight;

namespace {

constexpr uint32_t hero = 103501;
int count = 0;  // of matches so far

std::string DescribeHero(const std::string& scene) {
  if (scene == "ScenePvpBreed") {
    ::orvane::zarn::client::PveTeamFightPlayerData data;
    data.set_seedactorid(hero);
    return data.SerializeAsString();
  }
  ::orvane::zarn::client::BossRushFightPlayerData data;
  data.set_actorid(hero);
  return data.SerializeAsString();
}

std::string ReadFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

}  // namespace

std::vector<std::string> ReadLines(const std::string& path) {
  std::vector<std::string> lines;
  std::ifstream file(path);
  for (std::string line; std::getline(file, line);) lines.push_back(line);
  return lines;
}

Match::Match(std::string scene, uint32_t frames, int intervalMs)
    : scene(scene), folder(std::filesystem::temp_directory_path() / Format("match_{0}_{1}", getpid(), ++count)), frames(frames) {
  std::filesystem::create_directories(folder);
  EXPECT_TRUE(server.StartFightServer());
  room.set_specify_fieldid("room");
  room.set_frame_interval_ms(intervalMs);
  room.set_max_lifetime_secs(3600);
  room.set_open_hash_check(true);
  room.set_max_hasherrnty_count(10);
  for (const char* id : {"1", "2"}) {
    auto& fighter = *room.add_fighter_infos();
    fighter.set_id(id);
    fighter.set_team_id(id[0] - '0');
    fighter.set_user_data(DescribeHero(scene));
  }
  token = server.CreateFightField(room)->token();
}

Match::~Match() {
  for (const auto& [seat, client] : clients) kill(client, SIGKILL), waitpid(client, nullptr, 0);
  server.StopFightServer();
  if (!testing::Test::HasFailure()) std::filesystem::remove_all(folder);
}

// This very program again. What it says goes into its log.
void Match::Start(const std::string& seat, Settings settings) {
  std::filesystem::remove(FileOf(seat, "states"));
  settings.insert({{"SEAT", seat}, {"SCENE", scene}, {"FRAMES", std::to_string(frames)}, {"TOKEN", token}, {"FILES", folder + "/" + seat},
                   {"TCP", "127.0.0.1:" + std::to_string(server.GetTcpPort())}});
  std::vector<std::string> texts;
  for (const auto& [name, value] : settings) texts.push_back("MATCH_" + name + "=" + value);
  for (char** one = environ; *one != nullptr; ++one) texts.push_back(*one);
  std::vector<char*> environment;
  for (std::string& text : texts) environment.push_back(text.data());
  environment.push_back(nullptr);
  std::string arguments[] = {"client", "--gtest_filter=MatchClient.*", "--gtest_also_run_disabled_tests"};
  char* const given[] = {arguments[0].data(), arguments[1].data(), arguments[2].data(), nullptr};
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, FileOf(seat, "log").c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
  posix_spawn_file_actions_adddup2(&actions, STDOUT_FILENO, STDERR_FILENO);
  EXPECT_EQ(posix_spawn(&clients[seat], "/proc/self/exe", &actions, nullptr, given, environment.data()), 0);
  posix_spawn_file_actions_destroy(&actions);
}

void Match::Kill(const std::string& seat) {
  kill(clients.at(seat), SIGKILL);
  waitpid(clients.at(seat), nullptr, 0);
  clients.erase(seat);
}

void Match::Join() {
  for (const auto& [seat, client] : std::exchange(clients, {})) {
    int status = 0;
    waitpid(client, &status, 0);
    EXPECT_EQ(status, 0) << FileOf(seat, "log");
  }
}

std::map<uint32_t, std::string> Match::StatesOf(const std::string& seat) const {
  std::map<uint32_t, std::string> states;
  for (const std::string& line : ReadLines(FileOf(seat, "states"))) states[static_cast<uint32_t>(std::stoul(line))] = line;
  return states;
}

void Match::WaitForSteps(const std::string& seat, size_t count) const {
  for (int i = 0; i < 3000 && ReadLines(FileOf(seat, "states")).size() < count; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(200));
  ASSERT_GE(ReadLines(FileOf(seat, "states")).size(), count) << FileOf(seat, "log");
}

void Match::ExpectEqual(const std::string& one, const std::string& other, uint32_t first, size_t least) const {
  const auto states = StatesOf(one), others = StatesOf(other);
  size_t count = 0;
  for (auto state = states.lower_bound(first); state != states.end(); ++state) {
    const auto same = others.find(state->first);
    if (same == others.end()) continue;
    ++count;
    if (state->second == same->second) continue;
    ADD_FAILURE() << state->second << "\n" << same->second << "\ntheir logs: " << folder << "\n" << FirstCallThatDiffers(one, other);
    return;
  }
  EXPECT_GE(count, least) << "their logs: " << folder;
}

// Each has kept its latest steps.
std::string Match::FirstCallThatDiffers(const std::string& one, const std::string& other) const {
  std::vector<std::string> calls = ReadLines(FileOf(one, "trace")), others = ReadLines(FileOf(other, "trace"));
  if (calls.empty() || others.empty()) return "nothing was traced";
  const auto stepOf = [](const std::string& call) { return std::stoi(call); };
  const int first = std::max(stepOf(calls[0]), stepOf(others[0]));
  for (auto* list : {&calls, &others}) std::erase_if(*list, [&](const std::string& call) { return stepOf(call) < first; });
  const auto call = std::ranges::mismatch(calls, others);
  if (call.in1 == calls.end() || call.in2 == others.end()) return "no traced call differs";
  return *call.in1 + " / " + *call.in2;
}

std::string Match::SaveReplay(const std::string& seat) const {
  fight::ReplayFile replay;
  replay.ParseFromString(ReadFile(FileOf(seat, "frames")));
  replay.mutable_field_info()->set_id("replay");
  *replay.mutable_field_info()->mutable_fighter_infos() = room.fighter_infos();
  replay.mutable_field_info()->set_frame_interval_ms(room.frame_interval_ms());
  const std::string path = folder + "/match.replay";
  std::ofstream(path, std::ios::binary) << replay.SerializeAsString();
  return path;
}

}  // namespace zarn
