/*
 * Measures two services of the framework against the plainest way to do the same work. Ten
 * listeners are called through an event and through a service that finds them by name, beside a
 * loop over the same functions. Then text assets are loaded from bundles, beside reading the
 * bundle files whole. For this a temporary folder with a manifest and thousands of bundles is
 * written first, and the asset manager starts only when it is complete.
 */
#include <fcntl.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>

#include "engine/assets/bundle_format.h"
#include "engine/core/lz4.h"
#include "engine/core/main_loop.h"
#include "engine/scene/game_object.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_frame.h"
#include "framework/asset/asset_manager.h"
#include "framework/event/event_service.h"
#include "framework/native/host_files.h"
#include "ratio.h"

// Notices beside direct calls, and assets beside the reading of their files.

namespace zarn::Moxa {
namespace {

int64_t heard = 0;

void CompareEvents() {
  constexpr int rounds = 1'000'000;
  std::vector<std::function<void(int)>> functions;
  Event<int> event;
  EventService::EventService service;
  for (int i = 0; i < 10; ++i) {
    // The number is captured by value, as the listeners outlive the loop. A notice with value 2
    // adds 2 + 3 + ... + 11 = 65 over all ten.
    const auto listener = [i](int value) { heard += value + i; };
    functions.emplace_back(listener);
    event.Add(listener);
    service.AddListener<int>("OnPrompterOpen", listener);
  }
  const auto callDirectly = [&] {
    for (int i = 0; i < rounds; ++i)
      for (const auto& function : functions) function(i);
  };
  CompareRuns(
      "event with 10 listeners",
      [&] {
        for (int i = 0; i < rounds; ++i) event.Raise(i);
      },
      callDirectly, 3);
  CompareRuns(
      "event with 10 listeners, by its name",
      [&] {
        for (int i = 0; i < rounds; ++i) service.Broadcast<int>("OnPrompterOpen", i);
      },
      callDirectly, 3);
}

namespace fs = std::filesystem;

// Text assets, each in a bundle of its own. Each run takes others, so that none is open yet.
class Texts {
 public:
  // Nine runs of 1,000 use up the numbers 0 to 8,999 exactly; a tenth run would ask for texts that
  // were never written.
  static constexpr int atATime = 1000, runs = 9;

  Texts() {
    using Native::HostFolders;
    HostFolders::writable = folder / "data";
    HostFolders::temporaryCache = folder / "cache";
    HostFolders::package = folder / "package";
    Asset::AssetManifest manifest;
    Write(manifest, "data/configjson/gameconstconfig", "{}");
    for (int i = 0; i < atATime * runs; ++i) Write(manifest, PathOf(i), std::string(2000, 'x'));
    // Comes last, because the manifest must list all bundles and because Write has created the
    // folder by then. The temporary stream closes the file at the end of the statement.
    std::ofstream(root / "manifest", std::ios::binary) << CompressLz4(manifest.ToString());
  }
  ~Texts() { fs::remove_all(folder); }

  static std::string PathOf(int number) { return "data/text/note" + std::to_string(number); }
  std::string FileOf(int number) const { return root / (PathOf(number) + ".ab"); }

 private:
  void Write(Asset::AssetManifest& manifest, const std::string& path, std::string_view text) const {
    const fs::path file = root / (path + ".ab");
    fs::create_directories(file.parent_path());
    // The asset is named after the last part of its path: data/text/note7 holds note7.
    std::ofstream(file, std::ios::binary) << BundleContent{path, {{"Text", path.substr(path.rfind('/') + 1), text}}}.Write();
    manifest.Add(path, {});
  }

  // Must stay above root, which is built from it. The process id keeps runs at the same time
  // apart.
  const fs::path folder = fs::temp_directory_path() / ("framework_bench_" + std::to_string(getpid()));
  const fs::path root = folder / "package/AssetBundle";
};

std::string ReadFile(const std::string& name) {
  const int file = open(name.c_str(), O_RDONLY);
  std::string bytes(static_cast<size_t>(lseek(file, 0, SEEK_END)), '\0');
  // lseek has left the position at the end, so pread is given offset 0 itself. Fewer bytes than
  // one text has end the program.
  if (file < 0 || pread(file, bytes.data(), bytes.size(), 0) < 2000) std::abort();
  close(file);
  return bytes;
}

void CompareAssets() {
  const SceneFrame frame;
  const Texts texts;
  const auto assets = GameObject::Create()->AddComponent<Asset::AssetManager>();
  // The start is asynchronous, so the main loop is stepped until it is done.
  const Task<> start = assets->InitAsync();
  while (!start.IsCompleted()) MainLoop::Step(0.01);
  start.Result();
  // Counts on through all runs and is never reset, which gives each run fresh texts.
  int loaded = 0;
  std::vector<std::string> read;  // both sides keep what they have loaded
  CompareRuns(
      "text assets in bundles, beside their files",
      [&] {
        for (int i = 0; i < Texts::atATime; ++i) {
          if (!assets->LoadAsset<TextAsset>(Texts::PathOf(loaded++), assets)) std::abort();
        }
      },
      [&] {
        // The number of files kept so far is also the number of the next one.
        for (int i = 0; i < Texts::atATime; ++i) read.push_back(ReadFile(texts.FileOf(static_cast<int>(read.size()))));
      },
      3);
  // The manager is shut down while its files still exist; texts removes the folder when the
  // function returns.
  assets->Uninit();
  zarn::Scene::Clear();
  MainLoop::Shutdown();
}

}  // namespace
}  // namespace zarn::Moxa

int main() {
  zarn::Moxa::CompareEvents();
  zarn::Moxa::CompareAssets();
}
