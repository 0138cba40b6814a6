/*
 * Checks an installer that gathers new files beside a folder and moves them in on commit. Until
 * then the folder is unchanged, and an installer destroyed without a commit leaves no trace.
 * Finish settles what a dead process left half done, as a starting program would call it. Tests
 * fill the folder with files of a single text, so one distinct text afterwards means a whole
 * installation and two mean a mixture. They also count the entries of the parent folder to find
 * leftovers.
 */
#include "framework/patch/folder_install.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <set>

namespace zarn::Moxa::Asset {
namespace {

namespace fs = std::filesystem;

class FolderInstalls : public testing::Test {
 protected:
  const fs::path root = "/dev/shm/folder_install_" + std::to_string(getpid());  // flushing a busy disk takes long
  const std::string folder = root / "Patch";

  ~FolderInstalls() override { fs::remove_all(root); }

  static void Write(const fs::path& file, const std::string& text) {
    fs::create_directories(file.parent_path());
    std::ofstream(file) << text;
  }
  static std::string Read(const fs::path& file) {
    std::string text;
    std::getline(std::ifstream(file), text);
    return text;
  }
  // Spreads 300 files over seven subfolders, enough that moving them takes a while and can be
  // interrupted.
  static void Fill(const fs::path& into, const std::string& text) {
    for (int i = 0; i < 300; ++i) Write(into / ("a" + std::to_string(i % 7)) / std::to_string(i), text);
  }
  std::set<std::string> Contents() const {
    std::set<std::string> texts;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
      if (entry.is_regular_file()) texts.insert(Read(entry.path()));
    }
    return texts;
  }
};

TEST_F(FolderInstalls, AddAndReplace) {
  Write(folder + "/kept", "old");
  Write(folder + "/file", "old");
  Write(folder + "/sub/below", "old");
  FolderInstall install(folder);
  // A file gives way to a folder of the same name, and below a folder gives way to a file. What
  // the update does not mention, such as "kept", stays.
  Write(install.Gathered() + "/file/now a folder", "new");
  Write(install.Gathered() + "/sub", "new");
  EXPECT_EQ(Read(folder + "/file"), "old");
  install.Commit();
  EXPECT_EQ(Read(folder + "/kept"), "old");
  EXPECT_EQ(Read(folder + "/file/now a folder"), "new");
  EXPECT_EQ(Read(folder + "/sub"), "new");
  {
    // Goes out of scope without a commit, so its file is discarded.
    FolderInstall dropped(folder);
    Write(dropped.Gathered() + "/kept", "new");
  }
  EXPECT_EQ(Read(folder + "/kept"), "old");
  EXPECT_EQ(std::distance(fs::directory_iterator(root), {}), 1) << "nothing is left beside it";
}

// Two clients that update at once; a third one starts meanwhile.
TEST_F(FolderInstalls, TakeTurns) {
  Fill(folder, "old");
  std::vector<pid_t> clients;
  for (const char* text : {"one", "two"}) {
    clients.push_back(fork());
    if (clients.back() != 0) continue;
    try {
      for (int i = 0; i < 10; ++i) {
        FolderInstall install(folder);
        Fill(install.Gathered(), text);
        install.Commit();
      }
    } catch (const std::exception&) {
      _exit(1);
    }
    _exit(0);
  }
  // While the clients run, the parent calls Finish again and again in the part of the third
  // program. It must not disturb an installation that is still going on.
  for (const pid_t client : clients) {
    int status = 1;
    while (waitpid(client, &status, WNOHANG) == 0) FolderInstall::Finish(folder);
    EXPECT_EQ(status, 0);
  }
  // Whichever client came last, its text is in all the files.
  EXPECT_EQ(Contents().size(), 1u);
  EXPECT_EQ(std::distance(fs::directory_iterator(root), {}), 1);
}

// Whenever the program is killed, the next start finds all old files or all new ones.
TEST_F(FolderInstalls, SurviveAKillAtAnyMoment) {
  // A fixed seed repeats the same delays, though the moment of death still depends on the system.
  std::mt19937 random(1);
  int oldOnes = 0, newOnes = 0, halfWay = 0;
  // Until every kind of death has been seen
  constexpr int fewest = 100, most = 3000;
  // Runs at least 100 rounds, then goes on until old, new and half-moved folders have all turned
  // up, but stops at 3000.
  for (int round = 0; round < fewest || (round < most && (halfWay == 0 || oldOnes == 0 || newOnes == 0)); ++round) {
    const std::string before = "old" + std::to_string(round), after = "new" + std::to_string(round);
    fs::remove_all(root);
    Fill(folder, before);
    const pid_t child = fork();
    if (child == 0) {
      FolderInstall install(folder);
      Fill(install.Gathered(), after);
      install.Commit();
      _exit(0);
    }
    // Most die while they move files, the others earlier.
    bool hasEnded = false;
    // In three of four rounds this waits for the ".complete" entry, which shows that gathering is
    // over. A child that ended first is reaped here, and hasEnded keeps its id from being killed
    // or awaited again.
    while (round % 4 != 0 && !hasEnded && !fs::exists(folder + ".complete")) {
      hasEnded = waitpid(child, nullptr, WNOHANG) > 0;
    }
    usleep(random() % 1000);
    if (!hasEnded) {
      kill(child, SIGKILL);
      waitpid(child, nullptr, 0);
    }

    // Counted before Finish runs: both texts present means that the child died between two moves.
    halfWay += Contents().size() == 2;
    FolderInstall::Finish(folder);
    const std::set<std::string> found = Contents();
    // Finish must have carried the move through or left the old files, so a single text remains.
    ASSERT_EQ(found.size(), 1u) << "round " << round;
    (*found.begin() == before ? oldOnes : newOnes) += 1;
    EXPECT_EQ(std::distance(fs::directory_iterator(root), {}), 1);
  }
  // Without these the test could pass although the kills never hit an interesting moment.
  EXPECT_GT(oldOnes, 0);
  EXPECT_GT(newOnes, 0);
  EXPECT_GT(halfWay, 0);
}

}  // namespace
}  // namespace zarn::Moxa::Asset
