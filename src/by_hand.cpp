// The client, played by hand without a display: zarn_by_hand [services=URL] [player=FOLDER] [FILE]. Each run begins
// with a new player; but one who has a folder keeps it, and can come back.
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <string>
#include <utility>

#include "app/client.h"
#include "by_hand/hand_play.h"
#include "engine/core/error.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"

namespace zarn {
namespace {

constexpr std::string_view services = "services=", player = "player=";

class PlayerFolder {
 public:
  explicit PlayerFolder(std::string_view given)
      : path(given.empty() ? std::filesystem::temp_directory_path() / ("zarn_by_hand_" + std::to_string(getpid()))
                           : std::filesystem::path(given)),
        isKept(!given.empty()) {
    using Moxa::Native::HostFolders;
    HostFolders::package = std::filesystem::canonical("/proc/self/exe").parent_path() / "content";
    HostFolders::writable = path / "data";
    HostFolders::persistent = path / "shared";
    HostFolders::temporaryCache = path / "cache";
  }
  ~PlayerFolder() {
    if (!isKept) std::filesystem::remove_all(path);
  }

 private:
  const std::filesystem::path path;
  const bool isKept;
};

// From the console, where what can't be done is said and play goes on.
void PlayLines(HandPlay& play) {
  for (std::string line; !MainLoop::ExitCode() && std::getline(std::cin, line);) {
    try {
      play.Do(line);
    } catch (const std::exception& error) {
      std::cout << error.what() << std::endl;
    }
  }
}

void Run(const std::string& file, const std::string& playerFolder) {
  std::ifstream lines(file);
  if (!file.empty() && !lines) throw IoError("can't read " + file);
  HandPlay play(std::cout);
  do {
    const PlayerFolder folder(playerFolder);
    const Client client(AudioOutput::Recorder);
    if (!Moxa::Native::HostInfo::arguments.empty()) play.Do("services {}");
    if (file.empty()) PlayLines(play);
    else play.Play(lines, file);
  } while (std::exchange(play.beginsAnew, false));
}

}  // namespace
}  // namespace zarn

int main(int count, char** texts) {
  std::cout << std::unitbuf;
  try {
    std::string file, folder;
    for (int i = 1; i < count; ++i) {
      const std::string_view text = texts[i];
      if (text.starts_with(zarn::services)) zarn::Moxa::Native::HostInfo::arguments.emplace_back(text);
      else if (text.starts_with(zarn::player)) folder = text.substr(zarn::player.size());
      else file = text;
    }
    zarn::Run(file, folder);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
