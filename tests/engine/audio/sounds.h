/*
 * A test fixture that lets tests describe sounds as text and play them through the audio engine.
 * Author writes a source file, Pack turns the folder into packed files beside the sources, and
 * Register does both for a sheet called test before it hands the paths to the engine. Sources
 * therefore have to be written before Pack or Register is called.
 */
#pragma once

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <vector>

#include "engine/audio/pack/pack_sounds.h"
#include "engine/audio/sound_source.h"
#include "engine/bench.h"

namespace zarn {

// A folder of sounds, packed, and an engine that plays them.
class Sounds : public testing::Test {
 protected:
  Sounds() { std::filesystem::create_directories(folder); }
  ~Sounds() override { std::filesystem::remove_all(folder); }

  void Author(const std::string& file, const std::string& text) const { std::ofstream(folder / file) << text; }
  PackedSounds Pack() const {
    PackedSounds packed = PackSounds(folder, folder.string());
    for (const auto& [name, bytes] : packed.files) std::ofstream(folder / name, std::ios::binary) << bytes;
    return packed;
  }

  // `one` and `two` are 100 ms of a constant volume each, `long` 1000 ms that grow louder.
  void Register(const std::string& cues) {
    // The caller's text goes between the brackets as it is, so it has to be the inner part of a
    // JSON list.
    Author("test.cues.json", R"({"cues": [)" + cues + R"(], "tones": {
        "one": {"tones": [{"pitch": 480, "ms": 100, "volume": 0.5, "attack": 0, "release": 0}]},
        "two": {"tones": [{"pitch": 480, "ms": 100, "volume": 0.25, "attack": 0, "release": 0}]},
        "long": {"tones": [{"pitch": 480, "ms": 1000, "volume": 0.8, "attack": 1000, "release": 0}]}}})");
    const PackedSounds packed = Pack();
    ASSERT_EQ(packed.errors, std::vector<std::string>());
    ASSERT_TRUE(
        AudioEngine::Instance()->RegisterSheet("test", (folder / "test.cues").string(), (folder / "test.waves").string()));
  }

  // The process id keeps test programs that run at the same time out of each other's folders.
  const std::filesystem::path folder = "/tmp/sounds_" + std::to_string(getpid());
  Bench bench;
};

}  // namespace zarn
