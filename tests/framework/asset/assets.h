/*
 * Gives a test a real asset manager that reads bundles the test wrote itself into a temporary
 * folder named after the process id. Write stores a bundle and enters it in the manifest in
 * memory; Start saves that manifest and steps the main loop until the manager is up, so bundles
 * have to be written first. Wait does the same stepping for later tasks.
 */
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/assets/bundle_format.h"
#include "engine/bench.h"
#include "engine/core/lz4.h"
#include "engine/core/main_loop.h"
#include "framework/asset/asset_hooks.h"
#include "framework/asset/asset_manager.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"

namespace zarn::Moxa::Asset {

// An asset manager with bundles of the test's own.
class Assets : public testing::Test {
 protected:
  Bench bench;
  const std::string folder = std::filesystem::temp_directory_path() / ("assets_test_" + std::to_string(getpid()));
  AssetManifest manifest;
  Ptr<AssetManager> manager = GameObject::Create("Assets")->AddComponent<AssetManager>();

  Assets() {
    using Native::HostFolders;
    HostFolders::writable = folder + "/data";
    HostFolders::temporaryCache = folder + "/cache";
    HostFolders::package = folder + "/package";
    Native::HostInfo::appVersion = "1.2";
    Write("data/configjson/gameconstconfig", "Text", R"({"GameId": 7, "ClearPatch": true, "Unheard": 1})");
  }
  ~Assets() override {
    // Comes before the count, so that a bundle still open after it fails the test.
    if (manager) manager->Uninit();
    EXPECT_EQ(AssetBundle::OpenCount(), 0u);
    zarn::Scene::Clear();
    MainLoop::Shutdown();
    std::filesystem::remove_all(folder);
  }
  void Write(const std::string& path, std::string_view kind, std::string_view text, std::vector<std::string> needs = {},
             const std::string& root = "/package/AssetBundle/") {
    const std::string file = folder + root + path + ".ab";
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    // The asset is named by the last part of the path. Without a slash rfind gives npos, and npos
    // + 1 is 0, so the whole path is taken.
    std::ofstream(file, std::ios::binary)
        << BundleContent{path, {{std::string(kind), path.substr(path.rfind('/') + 1), text}}}.Write();
    // Writing a path again replaces its file but keeps the first entry, and the new needs are
    // dropped.
    if (manifest.GetLowerCase(path) == nullptr) manifest.Add(path, std::move(needs));
  }
  void Start() {
    // The temporary stream closes at the end of this statement, so the manifest is complete on
    // disk before the manager starts.
    std::ofstream(folder + "/package/AssetBundle/manifest", std::ios::binary) << CompressLz4(manifest.ToString());
    const Task<> start = manager->InitAsync();
    while (!start.IsCompleted()) MainLoop::Step(0.01);
    start.Result();
  }
  template <class T> T Wait(Task<T> task) {
    while (!task.IsCompleted()) MainLoop::Step(0.01);
    return task.Result();
  }
};

}  // namespace zarn::Moxa::Asset
