#include "framework/native/game_files.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "engine/core/error.h"
#include "framework/native/host_files.h"

namespace zarn::Moxa::Native {
namespace {

namespace fs = std::filesystem;

class GameFiles : public testing::Test {
 protected:
  const fs::path folder = fs::temp_directory_path() / ("game_files_" + std::to_string(getpid()));

  GameFiles() {
    for (const char* name : {"data/saves", "package", "outside"}) fs::create_directories(folder / name);
    HostFolders::writable = folder / "data/";  // as people write it
    HostFolders::package = folder / "package";
    HostFolders::temporaryCache = folder / "not made yet";
    HostFolders::persistent.clear();
  }
  ~GameFiles() override { fs::remove_all(folder); }

  // "rw", "r", "w" or nothing.
  std::string Rights(const fs::path& path) {
    std::string rights;
    for (const auto& [letter, ask] : {std::pair{'r', &FileToRead}, {'w', &FileToWrite}}) {
      try {
        EXPECT_EQ(ask(path), path);
        rights += letter;
      } catch (const IoError& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("'" + path.string() + "'"));
      }
    }
    return rights;
  }
};

TEST_F(GameFiles, LieInTheGamesOwnFolders) {
  fs::create_symlink(folder / "outside", folder / "data/way out");
  fs::create_symlink(folder / "outside/nothing yet", folder / "data/loose end");
  fs::create_symlink(folder / "data/saves", folder / "data/way in");
  const std::pair<const char*, const char*> cases[] = {
      {"data", "rw"},
      {"data/saves/new/file", "rw"},
      {"data/../data/file", "rw"},
      {"data/way in/file", "rw"},
      {"not made yet/file", "rw"},
      {"package/file", "r"},
      {"outside/file", ""},
      {"data/../outside/file", ""},
      {"data/none/../../outside", ""},
      {"data of others", ""},
      {"data/way out", ""},
      {"data/way out/file", ""},
      {"data/loose end", ""},
      {"data/loose end/file", ""},
  };
  for (const auto& [path, rights] : cases) EXPECT_EQ(Rights(folder / path), rights) << path;
  for (const char* path : {"", "/", "/etc/passwd", "file", "../file"}) EXPECT_EQ(Rights(path), "") << path;
}

}  // namespace
}  // namespace zarn::Moxa::Native
