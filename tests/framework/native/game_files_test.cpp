/*
 * Checks which paths the game may read, write or save to. The fixture builds a small tree in the
 * temporary folder, with real folders and links, and points the host's folders at it. Rights then
 * puts a path to the three checking functions and gathers a letter for each one that accepts it,
 * which the table compares.
 */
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

  // "r" to read, "w" to write, "s" to save there
  std::string Rights(const fs::path& path) {
    std::string rights;
    // A function that accepts returns the path unchanged; one that refuses must name it in the
    // error.
    for (const auto& [letter, ask] : {std::pair{'r', &FileToRead}, {'w', &FileToWrite}, {'s', &SavedFile}}) {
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
  // One link leaves the game's folders, one leaves them for a target that does not exist, and one
  // stays inside.
  fs::create_symlink(folder / "outside", folder / "data/way out");
  fs::create_symlink(folder / "outside/nothing yet", folder / "data/loose end");
  fs::create_symlink(folder / "data/saves", folder / "data/way in");
  // Files need not exist yet. The package is for reading only, and a name that merely begins like
  // an allowed folder, as "data of others" does, gives no rights.
  const std::pair<const char*, const char*> cases[] = {
      {"data", "rws"},
      {"data/saves/new/file", "rws"},
      {"data/../data/file", "rws"},
      {"data/way in/file", "rws"},
      {"not made yet/file", "rws"},
      {"package/file", "r"},
      {"outside/file", ""},
      {"data/../outside/file", ""},
      {"data/none/../../outside", ""},
      {"data of others", ""},
      {"data/way out", "s"},
      {"data/way out/file", "s"},
      {"data/way out/../file", ""},
      {"data/loose end", "s"},
      {"data/loose end/file", "s"},
  };
  for (const auto& [path, rights] : cases) EXPECT_EQ(Rights(folder / path), rights) << path;
  // Relative paths have no rights either, wherever the process was started.
  for (const char* path : {"", "/", "/etc/passwd", "file", "../file"}) EXPECT_EQ(Rights(path), "") << path;
}

}  // namespace
}  // namespace zarn::Moxa::Native
