// The client, played by hand without a display: zarn_by_hand [services=URL] [FILE]. Each run begins with a new player.
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <string>

#include "app/client.h"
#include "by_hand/hand_play.h"
#include "engine/core/error.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"

namespace zarn {
namespace {

struct PlayerFolder {
  const std::filesystem::path path = std::filesystem::temp_directory_path() / ("zarn_by_hand_" + std::to_string(getpid()));

  PlayerFolder() {
    using Moxa::Native::HostFolders;
    HostFolders::package = std::filesystem::canonical("/proc/self/exe").parent_path() / "content";
    HostFolders::writable = path / "data";
    HostFolders::persistent = path / "shared";
    HostFolders::temporaryCache = path / "cache";
  }
  ~PlayerFolder() { std::filesystem::remove_all(path); }
};

void Run(const char* file) {
  const PlayerFolder folder;
  HandPlay play(std::cout);
  const Client client(AudioOutput::Clock);
  if (!Moxa::Native::HostInfo::arguments.empty()) play.Do("services {}");
  if (file != nullptr) {
    std::ifstream lines(file);
    if (!lines) throw IoError(std::string("can't read ") + file);
    return play.Play(lines, file);
  }
  for (std::string line; !MainLoop::ExitCode() && std::getline(std::cin, line);) {
    try {
      play.Do(line);
    } catch (const std::exception& error) {
      std::cout << error.what() << std::endl;
    }
  }
}

}  // namespace
}  // namespace zarn

int main(int count, char** texts) {
  std::cout << std::unitbuf;
  try {
    const char* file = nullptr;
    for (int i = 1; i < count; ++i) {
      if (std::string_view(texts[i]).starts_with("services=")) zarn::Moxa::Native::HostInfo::arguments.push_back(texts[i]);
      else file = texts[i];
    }
    zarn::Run(file);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
