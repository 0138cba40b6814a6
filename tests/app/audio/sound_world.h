/*
 * Gives sound tests a small project of their own: content is authored as files in a temporary
 * folder, packed into an asset bundle and played through the managers. The constructor points the
 * host folders and the sound lookup at that folder and writes a minimal config and cue sheet. A
 * test may author more and then calls Start, which packs, loads the assets and builds the scene;
 * what is authored later misses the package.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "app/audio/sonavox_audio_assist.h"
#include "app/audio/sonavox_audio_manager.h"
#include "engine/audio/sound_source.h"
#include "engine/bench.h"
#include "framework/asset/asset_manager.h"
#include "framework/native/host_files.h"
#include "pack/content_packer.h"

namespace zarn::Moxa::Sonavox {

// The managers of sound and movies on content of the test's own, without a sound card. A frame takes 20 ms.
class SoundWorld : public testing::Test {
 protected:
  explicit SoundWorld(AudioOutput output = AudioOutput::Clock) : engine(output) {
    using Native::HostFolders;
    HostFolders::package = (folder / "package").string();
    HostFolders::writable = (folder / "data").string();
    HostFolders::temporaryCache = (folder / "cache").string();
    AudioEngine::findFile = [this](std::string_view path) { return (folder / "package/AssetBundle" / path).string(); };
    Author("Data/ConfigJson/GameConstConfig.text.json", "{}");
    // 100 ms each, but for `long`, which takes 400, and `hum`, which never ends
    Author("Audio/sfx.cues.json", Sheet(R"(
        {"id": 1, "num": 11, "name": "knock", "waves": ["short"]}, {"id": 2, "num": 12, "name": "long", "waves": ["long"]},
        {"id": 3, "num": 13, "name": "hum_loop", "waves": ["long"], "loop": true})"));
  }
  // The order matters: the scene goes while the asset manager is still initialised, and the files
  // go last. `assets` is null if Start never got as far as creating it.
  ~SoundWorld() override {
    Scene::Clear();
    if (assets) assets->Uninit();
    std::filesystem::remove_all(folder);
  }

  // At 20 ms a frame, `short` sounds for 5 frames and `long` for 20.
  static std::string Sheet(const std::string& cues) {
    return R"({"cues": [)" + cues + R"(], "tones": {"short": {"tones": [{"ms": 100}]}, "long": {"tones": [{"ms": 400}]}}})";
  }
  // Replaces a file of the same name, so a test can swap the default sheet for its own.
  void Author(const std::string& file, const std::string& text) const {
    std::filesystem::create_directories((folder / "content" / file).parent_path());
    std::ofstream(folder / "content" / file) << text;
  }

  // `settings` are further fields of the manager.
  void Start(const std::string& settings = "") {
    ContentPacker packer(folder / "content", folder / "package/AssetBundle");
    packer.Run();
    // A failed ASSERT leaves just this method; the test itself goes on, with `assets` and `audio`
    // still null.
    ASSERT_EQ(packer.Mistakes(), std::vector<std::string>());
    assets = GameObject::Create("Assets")->AddComponent<Asset::AssetManager>();
    Wait(assets->InitAsync());
    // `settings` is pasted right behind the last field, so it must begin with a comma.
    Bench::Make(
        R"({components: [{$type: 'SonavoxAudioManager', UISoundSource: "@UI", FuncCueSource: "@UI", BgmControl: "@Music",
                                  DefaultListener: "@Ear")" +
        settings + R"(}],
                    children: [{name: 'UI', components: [{$type: 'SoundSource'}]}, {name: 'Ear', components: [{$type: 'Listener'}]},
                               {name: 'Music', components: [{$type: 'SoundSource'}, {$type: 'SonavoxBgmControl', Source: "@Music"}]}]})");
    audio = SonavoxAudioManager::Instance();
    Wait(audio->InitAsync());
  }
  // There is no limit here: a task that never completes hangs the test.
  static void Wait(const Task<>& task) {
    while (!task.IsCompleted()) Bench::Step();
    task.Result();
  }

  // As in Start, `settings` must begin with a comma.
  static Ptr<SonavoxAudioAssist> MakeAssist(const std::string& settings = "") {
    return Bench::Make("{components: [{$type: 'SonavoxAudioAssist'" + settings + "}]}")->GetComponent<SonavoxAudioAssist>();
  }
  static int Sounding() { return AudioEngine::Instance()->PlayingCount(); }

  // The process id keeps test processes running side by side apart. Tests within one process use
  // the same path in turn, so the destructor has to empty it.
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("sounds_" + std::to_string(getpid()));
  Bench bench;
  AudioEngine engine;
  Ptr<Asset::AssetManager> assets;
  Ptr<SonavoxAudioManager> audio;
};

}  // namespace zarn::Moxa::Sonavox
